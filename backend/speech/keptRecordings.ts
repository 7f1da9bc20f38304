import { randomUUID } from 'node:crypto'
import type { FastifyReply, FastifyRequest } from 'fastify'
import type { World } from '../world.ts'

export const RECORDINGS = '/speech/recordings/'

/** Keeps what a pupil said and gives the address at which it can be played. */
export function keepRecording({ blobs, origin }: World, userid: number, recording: Uint8Array) {
  const address = `${RECORDINGS}${userid}/${randomUUID()}.mp3`
  blobs.put(address, recording, 'audio/mpeg')
  return origin + address
}

/** The sound behind an address, if this pupil made it. Anybody else's, or an address from elsewhere, leads to nothing. */
export function ownRecording({ blobs }: World, userid: number, address: unknown) {
  const path = new RegExp(`${RECORDINGS}${userid}/[\\w-]+\\.mp3$`).exec(String(address))?.[0]
  return path ? blobs.get(path)?.bytes : undefined
}

/** Players ask for a part of the sound when somebody seeks in it, and some refuse to play without an answer to that. */
export function playRecording(request: FastifyRequest, reply: FastifyReply, { blobs }: World) {
  const sound = blobs.get(request.url.split('?')[0]!)?.bytes
  if (!sound) return reply.callNotFound()
  reply.type('audio/mpeg').header('accept-ranges', 'bytes')
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? []
  if (first === undefined) return reply.send(sound)
  const part = sound.subarray(Number(first), last ? Number(last) + 1 : undefined)
  if (!part.length) return reply.code(416).header('content-range', `bytes */${sound.length}`).send()
  return reply.code(206).header('content-range', `bytes ${first}-${Number(first) + part.length - 1}/${sound.length}`).send(part)
}
