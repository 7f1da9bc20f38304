import { randomUUID } from 'node:crypto'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import type { Assessment } from './assessment.ts'

export const RECORDINGS = '/speech/recordings/'

/** What the service heard, all from 0 to 100. */
type Heard = Pick<Assessment, 'overall' | 'accuracy' | 'fluency' | 'integrity'>

const heard = defineCollection<Heard>('heard-recordings')

/** Keeps what a pupil said; `origin` and the path together are the address at which it can be played. */
export function keepRecording(world: World, userid: number, recording: Uint8Array, scores?: Heard) {
  const path = `${RECORDINGS}${userid}/${randomUUID()}.mp3`
  world.blobs.put(path, recording, 'audio/mpeg')
  if (scores) {
    const { overall, accuracy, fluency, integrity } = scores
    heard(world).put(path, { overall, accuracy, fluency, integrity })
  }
  return path
}

/** The path behind an address, if this pupil made the recording. Anybody else's, or one from elsewhere, leads to nothing. */
export function ownRecording({ blobs }: World, userid: number, address: unknown) {
  const path = new RegExp(`${RECORDINGS}${userid}/[\\w-]+\\.mp3$`).exec(String(address))?.[0]
  return path && blobs.has(path) ? path : undefined
}

/**
 * The highest score that this pupil's recording can be worth: some programmes count the mean of its parts.
 * Nothing for what the service has never heard. Where it runs elsewhere, the app's word has to do.
 */
export function mostFor(world: World, userid: number, address: unknown): number | undefined {
  if (!world.hearsReadings) return 100
  const path = ownRecording(world, userid, address)
  const scores = path && heard(world).get(path)
  return scores ? Math.max(scores.overall, (scores.accuracy + scores.fluency + scores.integrity) / 3) : undefined
}
