import { extname } from 'node:path'
import type { FastifyReply, FastifyRequest } from 'fastify'
import type { Blob } from '../blobs.ts'

// The app's own address serves the objects, so nothing that a browser would run may come under its own type.
const TYPES: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/wav',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.pdf': 'application/pdf',
}

export const typeOf = (key: string): string => TYPES[extname(key).toLowerCase()] ?? 'application/octet-stream'

/** Keys that begin with a slash name what the service keeps for itself. */
export const isObjectKey = (key: string): boolean => key.length > 0 && key.length <= 1024 && !key.startsWith('/')

/** Sends an object, or the part of it that a player asks for. */
export function sendObject({ headers }: FastifyRequest, reply: FastifyReply, { bytes, type }: Blob) {
  reply.type(type).headers({ 'accept-ranges': 'bytes', 'access-control-allow-origin': '*', 'x-content-type-options': 'nosniff', 'cache-control': 'no-cache' })
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
  if (first === undefined) return reply.send(bytes)
  const part = bytes.subarray(Number(first), last ? Number(last) + 1 : undefined)
  if (!part.length) return reply.code(416).header('content-range', `bytes */${bytes.length}`).send()
  return reply.code(206).header('content-range', `bytes ${first}-${Number(first) + part.length - 1}/${bytes.length}`).send(part)
}
