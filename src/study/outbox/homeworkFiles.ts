import { shallowReactive } from 'vue'
import { ApiError, isRefusal } from '@/core/api/errors'
import { storageUploader } from '@/core/upload'
import { removeFile, resolveLocalFile } from '@/platform/files'
import { Draft } from '../drafts/draft'
import { createTransfers, type Transfers } from './transfers'

/** A photo, film, recording or document of a homework. */
export interface HomeworkFile {
  /** Where it lies in the storage. Empty until it has arrived there. */
  url: string
  /** Its name there. */
  key: string
  /** The file on this device, as long as it is needed. */
  tempPath?: string
  /** The storage won't take it: the pupil has to remove it. */
  isRefused?: boolean
}

/** By their ids in the homework's draft. */
export type HomeworkFiles = ReadonlyMap<string, HomeworkFile>
type KeysOfFiles = Readonly<Record<string, string>>

const transfers = new Map<string, Transfers>()

/** How far the files are that were handed in before the storage had them. Nobody stops them: another window may go on with the same homework. */
export function homeworkTransfers(place: string): Omit<Transfers, 'stop'> {
  const known = transfers.get(place) ?? createTransfers((...file) => storageUploader.upload(...file))
  transfers.set(place, known)
  return known
}

/** Takes a file to the storage, and writes on it how that went. */
export async function sendFile(file: HomeworkFile, { send }: Pick<Transfers, 'send'>, key = file.key): Promise<void> {
  file.isRefused = false
  try {
    file.url = await send(key, file.tempPath!)
  }
  catch (error) {
    file.isRefused = isRefusal(error)
    throw error
  }
}

/** What pages show and what is handed in, by its ids. A full device has kept no other files. */
const atHand = new Map<string, HomeworkFile>()

/** What the draft has kept, or the very file that is being sent from there: so a page that was opened meanwhile shows how it fares. */
export function keptFile<File extends HomeworkFile>(id: string, kept: File): File {
  const here = atHand.get(id) as File | undefined
  if (!kept.url && resolveLocalFile(here?.tempPath ?? '')) {
    removeFile(kept.tempPath ?? '')
    return here!
  }
  const file = shallowReactive(kept)
  atHand.set(id, file)
  return file
}

/** Without a file the id stays: the server refuses it, unless it has got the homework already, and only the answer was lost. */
async function send(place: string, id: string, key: string): Promise<string> {
  const here = atHand.get(id)
  const isHere = here && (here.url || resolveLocalFile(here.tempPath ?? ''))
  const [file] = isHere ? [here] : (await new Draft<HomeworkFile>(`${place}${id}/`).pieces()).map(kept => keptFile(id, kept))
  if (file?.url || !file?.tempPath) return file?.url || id
  await sendFile(file, homeworkTransfers(place), key)
  // Another attempt, perhaps after another start, has less to send. Written later, it would outlive the draft.
  await new Draft(place).keep(id, { ...file, tempPath: '' })
  return file.url
}

/** Sends what the storage didn't have yet when the pupil handed it in, each file under its key, and gives the addresses. */
export async function sendFiles(place: string, keys: KeysOfFiles): Promise<Map<unknown, string>> {
  const ids = Object.keys(keys)
  const outcomes = await Promise.allSettled(ids.map(id => send(place, id, keys[id]!)))
  const reasons = outcomes.flatMap(outcome => outcome.status === 'rejected' ? [outcome.reason] : [])
  if (reasons.some(isRefusal)) throw new ApiError('有文件传不上去，请删掉它再提交', 400)
  if (reasons.length) throw reasons[0]
  return new Map(outcomes.map((outcome, index) => [ids[index], (outcome as PromiseFulfilledResult<string>).value]))
}

/** The class has them. Until then a page shows them from here: from the storage they would come back over the line that sends the others. */
export function forgetFiles(keys: KeysOfFiles): void {
  for (const id of Object.keys(keys)) {
    removeFile(atHand.get(id)?.tempPath ?? '')
    atHand.delete(id)
  }
}

export function noteFiles(files: HomeworkFiles): KeysOfFiles {
  files.forEach((file, id) => atHand.set(id, file))
  return Object.fromEntries([...files].map(([id, { key }]) => [id, key]))
}
