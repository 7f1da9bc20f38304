import { createHash, randomUUID } from 'node:crypto'
import { statSync } from 'node:fs'
import { dirname } from 'node:path/posix'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import type { Assessment } from './assessment.ts'
import { shareOfLines } from './linesRead.ts'
import { joinRecordings, soundIn } from './recording.ts'

export const RECORDINGS = '/speech/recordings/'

/** What the service heard, all from 0 to 100, and the text that was to be read. */
type Heard = Pick<Assessment, 'overall' | 'accuracy' | 'fluency' | 'integrity'> & { text?: string }

const heard = defineCollection<Heard>('heard-recordings')

/** When the first one was listed. What older servers heard was never written down. */
const listed = defineCollection<{ since: number }>('heard-recordings-listed')
const ALL = 'all'

/** Recordings that are heard as one are put together when somebody listens. */
const joined = defineCollection<string[]>('joined-recordings')

const newPath = (userid: number) => `${RECORDINGS}${userid}/${randomUUID()}.mp3`

export function joinKept(world: World, userid: number, recordings: string[]): string {
  const path = newPath(userid)
  joined(world).put(path, recordings)
  return path
}

export function findRecording(world: World, path: string) {
  const parts = joined(world).get(path)?.map(part => world.blobs.get(part)!.bytes)
  return parts ? { bytes: joinRecordings(parts), type: 'audio/mpeg' } : world.blobs.find(path)
}

/** Keeps what a pupil said; `origin` and the path together are the address at which it can be played. */
export function keepRecording(world: World, userid: number, recording: Uint8Array, scores?: Heard) {
  const path = newPath(userid)
  world.blobs.put(path, recording, 'audio/mpeg')
  if (scores) {
    const { overall, accuracy, fluency, integrity, text } = scores
    heard(world).put(path, { overall, accuracy, fluency, integrity, text })
    if (!listed(world).has(ALL)) listed(world).put(ALL, { since: Date.now() })
  }
  return path
}

const ownPath = (userid: number, address: unknown) => new RegExp(`${RECORDINGS}${userid}/[\\w-]+\\.mp3$`).exec(String(address))?.[0]

/** The path behind an address, if this pupil made the recording. Anybody else's, or one from elsewhere, leads to nothing. */
export function ownRecording({ blobs }: World, userid: number, address: unknown) {
  const path = ownPath(userid, address)
  return path && blobs.has(path) ? path : undefined
}

/** The pupil made it, but it isn't here any more, or nobody knows what was heard in it: of a backup, the database may have been brought back alone. */
export const isLostRecording = (world: World, userid: number, address: unknown): boolean =>
  !!ownPath(userid, address) && (!ownRecording(world, userid, address) || mostFor(world, userid, address) === undefined)

/**
 * The highest score that this pupil's recording can be worth; `isMean` where accuracy, fluency and completeness count alike.
 * Nothing for what the service has never heard. Where it runs elsewhere, or heard this before there was a list, the app's word has to do.
 */
export function mostFor(world: World, userid: number, address: unknown, isMean = false): number | undefined {
  if (!world.hearsReadings) return 100
  const path = ownRecording(world, userid, address)
  if (!path) return undefined
  const scores = heard(world).get(path)
  if (scores) return isMean ? (scores.accuracy + scores.fluency + scores.integrity) / 3 : scores.overall
  const { mtimeMs } = statSync(world.blobs.find(path)!.path)
  return mtimeMs < (listed(world).get(ALL)?.since ?? Infinity) ? 100 : undefined
}

/** What the service gave for the whole of a recording, if it was written down. */
export const heardScore = (world: World, sound = '') => heard(world).get(sound)?.overall

/** How much of these lines was read in the recordings, from 0 to 1. One of which no text was noted has to do for all of them. */
export function shareRead(world: World, sounds: (string | undefined)[], lines: string[]): number {
  const texts = sounds.flatMap(sound => (sound && heard(world).get(sound)?.text) ?? [])
  return texts.length < sounds.length ? 1 : shareOfLines(texts, lines)
}

/** The child whose homework a recording did, and the reading or hand-in that earned points with it. */
const counted = defineCollection<number>('counted-recordings')

const digestOf = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex')

/** Whoever has the service hear a sound again, with something around it or for another account, gets another file, but it is the same reading. */
export const soundKey = (bytes: Uint8Array) => digestOf(soundIn(bytes))

function keysOf({ blobs }: World, sound: string) {
  const { bytes } = blobs.get(sound)!
  return { key: soundKey(bytes), formerKey: `${dirname(sound)} ${digestOf(bytes)}` }
}

/** Counts these recordings for one child's homework, or for the reward of one reading, unless one of them has counted for another. */
export function countFor(world: World, what: 'homework' | 'reward', id: number, sounds: string[]): boolean {
  const found = sounds.filter(sound => world.blobs.has(sound)).map(sound => keysOf(world, sound))
  const hasCounted = (key: string) => (counted(world).get(`${what} ${key}`) ?? id) !== id
  if (found.some(({ key, formerKey }) => hasCounted(key) || hasCounted(formerKey))) return false
  for (const { key } of found) counted(world).put(`${what} ${key}`, id)
  return true
}
