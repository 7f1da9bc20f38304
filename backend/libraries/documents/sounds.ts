import { readFileSync } from 'node:fs'
import { Readable } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { MPEGDecoderWebWorker } from 'mpg123-decoder'
import { typeOf } from '../../storage/objects.ts'
import { oneByOne } from '../oneByOne.ts'
import type { EndlessFile } from './shelf.ts'

const files = fileURLToPath(new URL('../../content/files', import.meta.url))

/** `audio` is the place that the content names. */
export const reading = (audio: string): Buffer => readFileSync(`${files}${audio}`)

const HEADER = 44
const SAMPLE = 2
const PIECE = 1024 * 1024

/** More than phones fetch into the app. */
const SOUND = 220_000_000

/** In a thread of its own: nobody else's call may wait for the texts of a whole term. */
async function decode(audios: string[]): Promise<{ rate: number, sound: Buffer }> {
  const decoder = new MPEGDecoderWebWorker()
  await decoder.ready
  try {
    let rate = 0
    const parts: Buffer[] = []
    for (const audio of audios) {
      const { channelData, sampleRate } = await decoder.decode(reading(audio))
      rate = sampleRate
      parts.push(Buffer.from(new Int16Array(channelData[0]!.map(value => value * 0x7FFF)).buffer))
    }
    return { rate, sound: Buffer.concat(parts) }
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

/** Each term fills 170 MB for a second. */
const inTurn = oneByOne()

/** The readings over and over, as a WAV. Whole classes follow a link to it, so they are decoded once for everybody. */
export function loop(filename: string, audios: string[]): EndlessFile {
  const size = HEADER + SOUND
  let decoding: ReturnType<typeof decode> | undefined
  const decoded = () => decoding ??= inTurn(() => decode(audios)).catch((error) => {
    decoding = undefined
    throw error
  })

  async function* bytes(start: number, end: number) {
    const { rate, sound } = await decoded()
    const wholeRounds = Math.floor(SOUND / sound.length) * sound.length
    for (let at = start; at < end;) {
      const heard = at - HEADER
      const rest = heard < 0 ? header(rate).subarray(at) : heard < wholeRounds ? sound.subarray(heard % sound.length) : Buffer.alloc(PIECE)
      const piece = rest.subarray(0, Math.min(PIECE, end - at))
      yield piece
      at += piece.length
      // A fast line takes one piece after the other, and nobody else would get a turn.
      await setImmediate()
    }
  }

  return { filename, size, type: typeOf(filename), part: (first, last) => Readable.from(bytes(first, Math.min(last + 1, size))) }
}
