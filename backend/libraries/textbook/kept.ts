import { createHash } from 'node:crypto'
import type { BlobStore, StoredFile } from '../../blobs.ts'
import { oneByOne } from '../oneByOne.ts'

const underWay = new Map<string, Promise<StoredFile>>()

/** Drawing takes half of the threads. The others pack everybody's answers and store what is uploaded. */
const lines = [oneByOne(), oneByOne()]
let places = 0

/** A file that can be made anew at any time. What it is made from names it, so it is never out of date. */
export function keep(blobs: BlobStore, source: string | Uint8Array, type: string, make: () => Promise<Uint8Array> | Uint8Array): Promise<StoredFile> {
  const key = `/made/${createHash('sha256').update(source).digest('hex')}`
  const kept = blobs.find(key)
  if (kept) return Promise.resolve(kept)
  if (!underWay.has(key)) underWay.set(key, lines[places++ % lines.length]!(store).finally(() => underWay.delete(key)))
  return underWay.get(key)!

  async function store(): Promise<StoredFile> {
    blobs.put(key, await make(), type)
    return blobs.find(key)!
  }
}

/** Resolves when nothing is being made any more. */
export const allKept = () => Promise.allSettled(underWay.values())
