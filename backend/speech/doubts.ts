import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import type { Assessment } from './assessment.ts'
import { soundKey } from './keptRecordings.ts'

/** The first readings of a character or word in which the ear heard another one, by pupil and text. */
const doubts = defineCollection<{ since: number, sounds: string[] }>('doubted-readings')

const MOST = 2
const FORGOTTEN_AFTER = 24 * 60 * 60_000

/** What homework asks for, at most. Who reached less has to read again. */
const ENOUGH = 80

/**
 * Of a character or a word, the scores that count. Homework asks for a score that some can't reach by the ear, as who can't say k yet,
 * so after two doubts a pupil is believed, until a reading was good enough or a day has passed. That gives the points, and no praise
 * for sounds that weren't heard. Weak lines send a sound again: that is the same reading and gets the same score.
 */
export function settleDoubt(world: World, userid: number, text: string, recording: Uint8Array, { ifBelieved, ...result }: Assessment) {
  const key = `${userid} ${text}`
  if (result.overall >= ENOUGH) doubts(world).delete(key)
  if (result.overall >= ENOUGH || !ifBelieved) return result
  const known = doubts(world).get(key)
  const { since, sounds } = known && known.since > Date.now() - FORGOTTEN_AFTER ? known : { since: Date.now(), sounds: [] }
  const sound = soundKey(recording)
  if (sounds.includes(sound)) return result
  if (sounds.length === MOST) return { ...result, overall: ifBelieved }
  doubts(world).put(key, { since, sounds: [...sounds, sound] })
  return result
}
