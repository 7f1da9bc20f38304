import { readFileSync } from 'node:fs'
import type { FileHandle } from 'node:fs/promises'
import { Readable } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { MPEGDecoderWebWorker } from 'mpg123-decoder'
import type { BlobStore } from '../../blobs.ts'
import { typeOf } from '../../storage/objects.ts'
import { oneByOne } from '../oneByOne.ts'
import type { EndlessFile } from './shelf.ts'

const files = fileURLToPath(new URL('../../content/files', import.meta.url))

/** The bytes of a reading's `file`. */
export const reading = (file: string): Buffer => readFileSync(`${files}${file}`)

const HEADER = 44
const SAMPLE = 2
const PIECE = 256 * 1024

/** More than phones fetch into the app. */
const SOUND = 220_000_000

/** All sounds, one behind the other. Of a term they take 50 MB, and all terms would fill the memory. */
interface Decoded { file: FileHandle, size: number, rate: number }

/** A plain loop: everybody else's call waits for it, and `map` takes five times as long. */
function samples(heard: Float32Array): Buffer {
  const sound = new Int16Array(heard.length)
  for (let i = 0; i < heard.length; i++) sound[i] = heard[i]! * 0x7FFF
  return Buffer.from(sound.buffer)
}

/** In a thread of its own: nobody else's call may wait for the texts of a whole term. */
async function decode(file: FileHandle, audios: string[]): Promise<Decoded> {
  const decoder = new MPEGDecoderWebWorker()
  await decoder.ready
  try {
    let [size, rate] = [0, 0]
    for (const audio of audios) {
      const { channelData, sampleRate } = await decoder.decode(reading(audio))
      const sound = samples(channelData[0]!)
      await file.appendFile(sound)
      size += sound.length
      rate = sampleRate
    }
    return { file, size, rate }
  }
  finally {
    await decoder.free()
  }
}

function header(rate: number): Buffer {
  const bytes = Buffer.alloc(HEADER)
  bytes.write('RIFF')
  bytes.writeUInt32LE(SOUND + HEADER - 8, 4)
  bytes.write('WAVEfmt ', 8)
  bytes.writeUInt32LE(16, 16)
  bytes.writeUInt16LE(1, 20)
  bytes.writeUInt16LE(1, 22)
  bytes.writeUInt32LE(rate, 24)
  bytes.writeUInt32LE(rate * SAMPLE, 28)
  bytes.writeUInt16LE(SAMPLE, 32)
  bytes.writeUInt16LE(SAMPLE * 8, 34)
  bytes.write('data', 36)
  bytes.writeUInt32LE(SOUND, 40)
  return bytes
}

/** Each keeps a core busy. */
const inTurn = oneByOne()

async function decodeInto(blobs: BlobStore, audios: string[]): Promise<Decoded> {
  const file = await blobs.scratch()
  try {
    return await decode(file, audios)
  }
  catch (error) {
    await file.close()
    throw error
  }
}

/** The readings over and over, as a WAV. Whole classes follow a link to it, so they are decoded once for everybody. */
export function loop(filename: string, audios: string[]): EndlessFile {
  const size = HEADER + SOUND
  let decoding: Promise<Decoded> | undefined
  const decoded = (blobs: BlobStore) => decoding ??= inTurn(() => decodeInto(blobs, audios)).catch((error) => {
    decoding = undefined
    throw error
  })

  async function* bytes(blobs: BlobStore, start: number, end: number) {
    const { file, size, rate } = await decoded(blobs)
    // The last round is left out unless it is whole, but for a term that fills more than one.
    const heard = size * Math.max(1, Math.floor(SOUND / size))
    for (let at = start; at < end;) {
      const piece = at < HEADER ? header(rate).subarray(at, end) : await soundAt(at - HEADER, Math.min(PIECE, end - at))
      yield piece
      at += piece.length
    }

    async function soundAt(place: number, most: number): Promise<Buffer> {
      const piece = Buffer.alloc(most)
      if (place >= heard) return piece
      const { bytesRead } = await file.read(piece, 0, most, place % size)
      return piece.subarray(0, bytesRead)
    }
  }

  return {
    filename,
    size,
    madeIn: blobs => ({ size, type: typeOf(filename), part: (first, last) => Readable.from(bytes(blobs, first, Math.min(last + 1, size))) }),
  }
}
