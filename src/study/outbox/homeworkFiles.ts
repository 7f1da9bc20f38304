import { shallowReactive } from 'vue'
import { ApiError, isRefusal } from '@/core/api/errors'
import { auth } from '@/core/services'
import { storageUploader } from '@/core/upload'
import { onNetworkChange } from '@/platform/device'
import { removeFile, resolveLocalFile } from '@/platform/files'
import { Draft, isOnlyHere } from '../drafts/draft'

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

interface Held {
  file: HomeworkFile
  /** The outbox needs it, whatever becomes of its page. */
  isHandedIn?: true
  /** It is on its way to the storage, or waits for its turn. */
  journey?: { arrival: Promise<void>, ending: AbortController }
  /** Bytes, and how many of them are there. What has arrived counts as long as others of its homework are on their way: so the share never goes back. */
  load?: { size: number, sent: number }
}

/** What pages show, what is on its way, whoever sent it, and what is handed in, by its place in the draft. */
const atHand = shallowReactive(new Map<string, Held>())

const heldOf = (file: HomeworkFile) => [...atHand.values()].find(held => held.file === file)

function stop(held?: Held): void {
  if (!held?.journey) return
  held.load = undefined
  held.journey.ending.abort({ errMsg: 'uploadFile:fail cancel' })
}

/** The newest page that shows a file has it. */
function hold(place: string, file: HomeworkFile): Held {
  const known = atHand.get(place)
  if (known?.file === file) return known
  stop(known)
  const held: Held = shallowReactive({ file })
  atHand.set(place, held)
  return held
}

export interface Transfers {
  /** Files. */
  total: number
  /** How much of them is there, from 0 to 1. */
  share: number
}

/** How far the files of a homework are on their way. */
export function homeworkTransfers(homework: string): Transfers {
  const loads = [...atHand].flatMap(([place, { load }]) => load && place.startsWith(homework) ? load : [])
  const sum = (field: 'size' | 'sent') => loads.reduce((sum, load) => sum + load[field], 0)
  return { total: loads.length, share: sum('sent') / (sum('size') || 1) }
}

export const isUnderWay = (file: HomeworkFile): boolean => !!heldOf(file)?.journey

/** For what is removed. It fails like a picker that was closed. What has arrived stays: the outbox may be handing it in. */
export const stopFile = (file: HomeworkFile): void => stop(heldOf(file))

// It would go on failing for minutes, also with a new network.
onNetworkChange(({ isConnected }) => {
  if (!isConnected) for (const { journey } of atHand.values()) journey?.ending.abort({ errMsg: 'uploadFile:fail' })
})

/** Takes a file to the storage, and writes on it how that went. Whoever asks for one that is on its way joins it. */
export function sendFile(homework: string, id: string, file: HomeworkFile): Promise<void> {
  const held = hold(homework + id, file)
  if (held.journey) return held.journey.arrival
  const ending = new AbortController()
  held.load = shallowReactive({ size: resolveLocalFile(file.tempPath!)?.size ?? 0, sent: 0 })
  const arrival = carry(homework, id, held, ending.signal).finally(() => {
    held.journey = undefined
    if (!file.url) held.load = undefined
    const others = [...atHand].flatMap(([place, other]) => place.startsWith(homework) ? other : [])
    if (!others.some(({ journey }) => journey)) for (const other of others) other.load = undefined
  })
  held.journey = { arrival, ending }
  return arrival
}

/** One file after the other, whatever homework it is for: side by side on a weak line, none arrives before it breaks. */
let line: Promise<unknown> = Promise.resolve()

/** The address of the file, once the storage has it. Fails as soon as the signal says so. */
async function upload({ file: { key, tempPath }, load }: Held, signal: AbortSignal): Promise<string> {
  signal.throwIfAborted()
  const ended = new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason as Error)))
  const progress = (share: number) => { load!.sent = share * load!.size }
  const session = auth.revision
  const turn = line.then(() => {
    signal.throwIfAborted()
    // Without a session the login page would open, whatever is being done.
    if (auth.revision !== session) throw new Error('the session has ended')
    return Promise.race([storageUploader.upload(key, tempPath!, { signal, progress }), ended])
  })
  line = turn.catch(() => {})
  const answer = await Promise.race([turn, ended])
  if (!answer?.url) throw new Error('上传失败')
  progress(1)
  return answer.url
}

async function carry(homework: string, id: string, held: Held, signal: AbortSignal): Promise<void> {
  const { file } = held
  const inDraft = new Draft<HomeworkFile>(`${homework}${id}/`)
  file.isRefused = false
  try {
    // Phones also list what a cloud hasn't fetched yet, and give it without its content.
    if (resolveLocalFile(file.tempPath!)?.size === 0) throw new ApiError('文件是空的', 400)
    const url = await upload(held, signal)
    const tempPath = isSmall(file) ? file.tempPath : ''
    // Another attempt, perhaps after another start, has less to send. What was removed meanwhile, in whatever window, stays so.
    const isWanted = await inDraft.first()
    // A device that is too full for a photo still has room for its address.
    const isTooLarge = isOnlyHere(`${homework}${id}/`)
    if (isWanted && !signal.aborted) await new Draft<HomeworkFile>(homework).keep(id, { ...file, url, tempPath: isTooLarge ? '' : tempPath })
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

/** What the draft has kept, or the very file that is being handed in: so a page that was opened meanwhile shows how it fares. */
export function keptFile<File extends HomeworkFile>(place: string, kept: File): File {
  const held = atHand.get(place)
  if (!kept.url && held?.isHandedIn && resolveLocalFile(held.file.tempPath ?? '')) {
    removeFile(kept.tempPath ?? '')
    return held.file as File
  }
  return hold(place, shallowReactive(kept)).file as File
}

/** Without a file the id stays: the server refuses it, unless it has got the homework already, and only the answer was lost. */
async function send(homework: string, id: string, key: string): Promise<string> {
  const place = homework + id
  const here = atHand.get(place)?.file
  const isHere = here && (here.url || resolveLocalFile(here.tempPath ?? ''))
  const [file] = isHere ? [here] : (await new Draft<HomeworkFile>(`${place}/`).pieces()).map(kept => keptFile(place, kept))
  if (file?.url || !file?.tempPath) return file?.url || id
  // Versions until December 2026 named a file only when it was sent.
  file.key ??= key
  hold(place, file).isHandedIn = true
  await sendFile(homework, id, file)
  return file.url
}

const unsendable = () => new ApiError('有文件传不上去，请删掉它再提交', 400)

/** Sends what the storage didn't have yet when the pupil handed it in, each file under its key, and gives the addresses. The first failure ends the wait, and the others go on. */
export async function sendFiles(homework: string, keys: KeysOfFiles): Promise<Map<unknown, string>> {
  try {
    return new Map(await Promise.all(Object.entries(keys).map(async ([id, key]) => [id, await send(homework, id, key)] as const)))
  }
  catch (error) {
    throw isRefusal(error) ? unsendable() : error
  }
}

/**
 * The storage has lost what lay at these addresses. Under the names that they had, the files get the same ones again.
 * Films and documents have left the device by then: the pupil has to remove them.
 */
export async function sendLost(homework: string, addresses: readonly unknown[]): Promise<KeysOfFiles> {
  if (!addresses.length) return {}
  const draft = new Draft<HomeworkFile>(homework)
  const entries = await draft.entries()
  const lost = entries.filter(([, { key }]) => key && addresses.some(address => String(address).endsWith(`/${key}`)))
  const files = await Promise.all(lost.map(async ([id]) => {
    const place = homework + id
    const [kept] = await new Draft<HomeworkFile>(`${place}/`).pieces()
    const file = atHand.get(place)?.file ?? hold(place, shallowReactive(kept!)).file
    if (!resolveLocalFile(file.tempPath ?? '')) file.tempPath = kept!.tempPath
    Object.assign(file, { url: '', isRefused: !file.tempPath })
    await draft.keep(id, file)
    return file
  }))
  if (files.some(({ isRefused }) => isRefused)) throw unsendable()
  const keys = Object.fromEntries(lost.map(([id, { key }]) => [id, key]))
  await sendFiles(homework, keys)
  return keys
}

/** The class has them. Until then a page shows them from here: from the storage they would come back over the line that sends the others. */
export function forgetFiles(homework: string, keys: KeysOfFiles): void {
  for (const id of Object.keys(keys)) removeFile(atHand.get(homework + id)?.file.tempPath ?? '')
  for (const place of [...atHand.keys()]) if (place.startsWith(homework)) atHand.delete(place)
}

/** They are handed in, and the outbox sends them before all else. */
export function noteFiles(homework: string, files: HomeworkFiles): KeysOfFiles {
  files.forEach((file, id) => { hold(homework + id, file).isHandedIn = true })
  return Object.fromEntries([...files].map(([id, { key }]) => [id, key]))
}
