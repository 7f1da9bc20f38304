import { shallowReactive } from 'vue'
import { onApp } from '@/platform/appEvents'
import { database } from '@/platform/database'
import { keepFile, resolveLocalFile } from '@/platform/files'
import { idle } from '@/platform/idle'
import { guardWork } from '@/platform/newVersion'
import { type Dated, stillKept } from './stillKept'

interface Kept<Piece> extends Dated {
  key: string
  /** For how long, if not for a month. Versions until December 2026 wrote a `lifetime`, which was too short for finished texts. */
  keptFor?: number
  piece: Piece
  /** What lay at the piece's path. */
  file?: Blob
}

/** Whoever comes back to a homework after that has long forgotten it. */
const A_MONTH = 30 * 24 * 60 * 60 * 1000

/** What the device hasn't taken in yet, or can't because it is full: it lasts until the app ends. */
const unkept = shallowReactive(new Map<string, Kept<object>>())

// The app mustn't end itself for a newer version.
guardWork(() => unkept.size > 0)

/** Writes down what a full device didn't take in: there may be room by now, and the phone may end the app at any moment. */
export async function keepRest(): Promise<void> {
  for (const entry of [...unkept.values()]) if (unkept.get(entry.key) === entry) await take(entry)
}
onApp('show', keepRest)

/** Something at a place that begins so ends with the app. */
export const isOnlyHere = (start: string): boolean => [...unkept.keys()].some(key => key.startsWith(start))

/** Where everything lies that belongs to a pupil's homework. */
export const homeworkPlace = (userid: number | string, homeworkId: unknown, memberId: unknown) => `${userid}/homework/${homeworkId}/${memberId}/`

/** Where the texts lie that a pupil is reading. */
export const placeOfReadings = (userid: number | string) => `${userid}/readings/`

/**
 * What a pupil has made and not handed in yet, piece by piece, so that a film isn't written again when a photo comes to it.
 * The device keeps it while the page is left, reloaded or thrown away, as browsers do when the camera needs the memory.
 */
export class Draft<Piece extends object> {
  /** `place` begins with the pupil's id: nobody else gets to see it. */
  constructor(private place: string) {}

  /**
   * Writes a piece down, also once more when it has changed, and with it the file at its `tempPath`.
   * False when the device takes nothing in: then it lasts as long as the app.
   */
  async keep(id: string, piece: Piece & { tempPath?: string }): Promise<boolean> {
    const { tempPath, ...rest } = piece
    const entry: Kept<object> = { key: this.keyOf(id), at: Date.now(), piece: rest, file: tempPath ? resolveLocalFile(tempPath) : undefined }
    unkept.set(entry.key, entry)
    return take(entry)
  }

  /** For what another window may write, too: what this one remembered could be older. False when the device takes nothing in. */
  keepShared(id: string, piece: Piece, keptFor?: number): Promise<boolean> {
    return write({ key: this.keyOf(id), at: Date.now(), keptFor, piece })
  }

  /** In the order of their ids. The files have got new paths. */
  async pieces(): Promise<Piece[]> {
    const kept = await this.kept()
    return kept.map(({ piece, file }) => file ? { ...piece, tempPath: keepFile(file) } : piece)
  }

  /** With their ids, and without their files. */
  async entries(): Promise<[id: string, piece: Piece][]> {
    const kept = await this.kept()
    return kept.map(({ key, piece }) => [key.slice(this.place.length, -1), piece])
  }

  /** Without its file. */
  async first(): Promise<Piece | undefined> {
    const [kept] = await this.kept()
    return kept?.piece
  }

  remove(id: string): Promise<void> {
    return dropDraft(this.keyOf(id))
  }

  /** Closed, because whatever begins with a key is removed with it: word 12 must not take word 120 along. */
  private keyOf(id: string): string {
    return `${this.place}${id}/`
  }

  private async kept(): Promise<Kept<Piece>[]> {
    sweeping ??= idle().then(sweep).catch(() => {})
    const kept = await current<Piece>(this.place).catch(() => [])
    const newer = [...unkept.values()].filter(({ key }) => key.startsWith(this.place)) as Kept<Piece>[]
    return [...kept.filter(({ key }) => !unkept.has(key)), ...newer].sort((a, b) => a.key < b.key ? -1 : 1)
  }
}

/** Writes down what only this window knows. */
async function take(entry: Kept<object>): Promise<boolean> {
  const isKept = await write(entry)
  if (isKept && unkept.get(entry.key) === entry) unkept.delete(entry.key)
  return isKept
}

async function write(entry: Kept<object>): Promise<boolean> {
  try {
    await database.put(entry)
    return true
  }
  catch (error) {
    console.warn('[draft] the device keeps nothing', error)
    return false
  }
}

/** Forgets everything whose place begins so. */
export async function dropDraft(place: string): Promise<void> {
  for (const key of unkept.keys()) if (key.startsWith(place)) unkept.delete(key)
  await database.remove(place).catch(() => {})
}

/** Once a start, what nobody asks for any more is forgotten, too: to read everything takes a cheap phone long. */
let sweeping: Promise<unknown> | undefined

/** One after the other: to date a film anew takes seconds, in which others may be handed in, and must not come back. */
async function sweep(): Promise<void> {
  for (const key of await database.keys('')) await current(key)
}

/** What lies at places that begin so. What has grown too old is forgotten. */
async function current<Piece>(start: string): Promise<Kept<Piece>[]> {
  const entries: Kept<Piece>[] = []
  for (const entry of await database.all<Kept<Piece>>(start)) {
    const kept = stillKept(entry, entry.keptFor ?? A_MONTH)
    if (kept) entries.push(kept)
    // A full device takes no new date, but still has the pieces.
    if (kept !== entry) await (kept ? database.put(kept) : database.remove(entry.key)).catch(() => {})
  }
  return entries
}
