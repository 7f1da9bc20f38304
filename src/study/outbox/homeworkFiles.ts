import { shallowReactive } from 'vue'
import { ApiError, isRefusal } from '@/core/api/errors'
import { storageUploader } from '@/core/upload'
import { onNetworkChange } from '@/platform/device'
import { removeFile, resolveLocalFile } from '@/platform/files'
import { Draft, isOnlyHere } from '../drafts/draft'
import { createTransfers, type Transfers } from './transfers'

/** A photo, film, recording or document of a homework. */
export interface HomeworkFile {
  /** Where it lies in the storage. Empty until it has arrived there. */
  url: string
  /** Its name there. */
  key: string
  /** The file on this device, as long as it is needed. */
  tempPath?: string
  /** How it came here. Photos don't tell. */
  source?: 'message' | 'video' | 'record'
  /** The storage won't take it: the pupil has to remove it. */
  isRefused?: boolean
}

/** By their ids in the homework's draft. */
export type HomeworkFiles = ReadonlyMap<string, HomeworkFile>
type KeysOfFiles = Readonly<Record<string, string>>

/**
 * Photos and recordings get through on any line, so that they may be handed in before the storage has them.
 * Their pages show and play them from here: from the storage they would come back over the same line.
 */
export const isSmall = ({ source = 'record' }: HomeworkFile): boolean => source === 'record'

const transfers = new Map<string, Transfers>()

/** How far the files of a homework are. */
export function homeworkTransfers(place: string): Transfers {
  const known = transfers.get(place) ?? createTransfers((...file) => storageUploader.upload(...file))
  transfers.set(place, known)
  return known
}

/** What is on its way, whoever sent it. */
const underWay = shallowReactive(new Map<HomeworkFile, { arrival: Promise<void>, ending: AbortController }>())

export const isUnderWay = (file: HomeworkFile): boolean => underWay.has(file)

/** For what is removed. It fails like a picker that was closed. */
export const stopFile = (file: HomeworkFile): void => underWay.get(file)?.ending.abort({ errMsg: 'uploadFile:fail cancel' })

// It would go on failing for minutes, also with a new network.
onNetworkChange(({ isConnected }) => {
  if (!isConnected) for (const { ending } of underWay.values()) ending.abort({ errMsg: 'uploadFile:fail' })
})

/** Takes a file to the storage, and writes on it how that went. Whoever asks for one that is on its way joins it. */
export function sendFile(place: string, id: string, file: HomeworkFile): Promise<void> {
  const known = underWay.get(file)
  if (known) return known.arrival
  const ending = new AbortController()
  const arrival = carry(place, id, file, ending.signal).finally(() => underWay.delete(file))
  underWay.set(file, { arrival, ending })
  return arrival
}

async function carry(place: string, id: string, file: HomeworkFile, signal: AbortSignal): Promise<void> {
  const inDraft = new Draft<HomeworkFile>(`${place}${id}/`)
  file.isRefused = false
  try {
    // Phones also list what a cloud hasn't fetched yet, and give it without its content.
    if (resolveLocalFile(file.tempPath!)?.size === 0) throw new ApiError('文件是空的', 400)
    const url = await homeworkTransfers(place).send(file.key, file.tempPath!, signal)
    const tempPath = isSmall(file) ? file.tempPath : ''
    // Another attempt, perhaps after another start, has less to send. What was removed meanwhile, in whatever window, stays so.
    const isWanted = await inDraft.first()
    // A device that is too full for a photo still has room for its address.
    const isTooLarge = isOnlyHere(`${place}${id}/`)
    if (isWanted && !signal.aborted) await new Draft<HomeworkFile>(place).keep(id, { ...file, url, tempPath: isTooLarge ? '' : tempPath })
    if (!tempPath) removeFile(file.tempPath!)
    Object.assign(file, { url, tempPath })
  }
  catch (error) {
    file.isRefused = isRefusal(error)
    // The browser's camera may have cleared its film away. The draft has a copy, for the next attempt.
    if (!isSmall(file) && !signal.aborted) {
      const [kept] = await inDraft.pieces()
      if (kept?.tempPath) file.tempPath = kept.tempPath
    }
    throw error
  }
}

/** What pages show and what is handed in, by its ids. */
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
  // Earlier versions named a file only when it was sent.
  file.key ??= key
  await sendFile(place, id, file)
  return file.url
}

/** Sends what the storage didn't have yet when the pupil handed it in, each file under its key, and gives the addresses. The first failure ends the wait, and the others go on. */
export async function sendFiles(place: string, keys: KeysOfFiles): Promise<Map<unknown, string>> {
  try {
    return new Map(await Promise.all(Object.entries(keys).map(async ([id, key]) => [id, await send(place, id, key)] as const)))
  }
  catch (error) {
    throw isRefusal(error) ? new ApiError('有文件传不上去，请删掉它再提交', 400) : error
  }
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
