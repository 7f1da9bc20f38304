import { readFileSync } from 'node:fs'
import { MPEGDecoderWebWorker } from 'mpg123-decoder'
import type { EndlessFile } from './shelf.ts'

const files = new URL('../../content/files', import.meta.url)

/** `audio` is the place that the content names. */
export const reading = (audio: string): Buffer => readFileSync(`${files.pathname}${audio}`)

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

/** The readings over and over, as a WAV. */
export const loop = (filename: string, audios: string[]): EndlessFile => ({
  filename,
  size: HEADER + SOUND,
  async* stream() {
    const { rate, sound } = await decode(audios)
    yield header(rate)
    const rounds = Math.floor(SOUND / sound.length)
    for (let round = 0; round < rounds; round++) {
      for (let at = 0; at < sound.length; at += PIECE) yield sound.subarray(at, at + PIECE)
    }
    yield Buffer.alloc(SOUND % sound.length)
  },
})
