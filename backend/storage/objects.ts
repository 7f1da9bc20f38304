import { randomUUID } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { extname } from 'node:path'
import type { Readable } from 'node:stream'
import type { FastifyReply, FastifyRequest } from 'fastify'
import type { Blob, StoredFile } from '../blobs.ts'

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
  '.mov': 'video/quicktime',
  '.pdf': 'application/pdf',
  '.doc': 'application/msword',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.xls': 'application/vnd.ms-excel',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.pptx': 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  '.zip': 'application/zip',
}

export const typeOf = (key: string): string => TYPES[extname(key).toLowerCase()] ?? 'application/octet-stream'

/** Keys that begin with a slash name what the service keeps for itself. */
export const isObjectKey = (key: string): boolean => key.length > 0 && key.length <= 1024 && !key.startsWith('/')

/** Nowhere kept: any part of it is made anew. Both ends belong to it, and the last one may lie beyond the object. */
export interface MadeObject {
  size: number
  type: string
  part(first: number, last: number): Readable
}

/** As long as this server runs, the same is made again. A browser that can't name what it has begins a download anew after each break. */
const MADE_HERE = `"${randomUUID()}"`

/** Sends an object, or the part of it that a player asks for. */
export function sendObject({ headers }: FastifyRequest, reply: FastifyReply, object: StoredFile | Blob | MadeObject, keeping = 'no-cache') {
  const size = 'bytes' in object ? object.bytes.length : object.size
  const part = (start: number, end: number) => {
    if ('part' in object) return object.part(start, end)
    return 'bytes' in object ? object.bytes.subarray(start, end + 1) : createReadStream(object.path, { start, end })
  }
  reply.type(object.type).headers({ 'accept-ranges': 'bytes', 'access-control-allow-origin': '*', 'cache-control': keeping })
  if ('part' in object) reply.header('etag', MADE_HERE)
  const isOther = 'if-range' in headers && headers['if-range'] !== MADE_HERE
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(isOther ? '' : headers.range ?? '') ?? []
  if (first === undefined) return reply.header('content-length', size).send(part(0, Infinity))
  const [start, end] = [Number(first), Math.min(size - 1, last ? Number(last) : Infinity)]
  if (start > end) return reply.code(416).header('content-range', `bytes */${size}`).send()
  return reply.code(206).headers({ 'content-range': `bytes ${start}-${end}/${size}`, 'content-length': end - start + 1 }).send(part(start, end))
}
