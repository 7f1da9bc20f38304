import { randomUUID } from 'node:crypto'
import type { World } from '../world.ts'

export const RECORDINGS = '/speech/recordings/'

/** Keeps what a pupil said; `origin` and the path together are the address at which it can be played. */
export function keepRecording({ blobs }: World, userid: number, recording: Uint8Array) {
  const path = `${RECORDINGS}${userid}/${randomUUID()}.mp3`
  blobs.put(path, recording, 'audio/mpeg')
  return path
}

/** The path behind an address, if this pupil made the recording. Anybody else's, or one from elsewhere, leads to nothing. */
export function ownRecording({ blobs }: World, userid: number, address: unknown) {
  const path = new RegExp(`${RECORDINGS}${userid}/[\\w-]+\\.mp3$`).exec(String(address))?.[0]
  return path && blobs.has(path) ? path : undefined
}
