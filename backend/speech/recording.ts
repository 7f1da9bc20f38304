import { MPEGDecoder } from 'mpg123-decoder'
import { LONGEST_RECORDING } from './limits.ts'

export const SAMPLE_RATE = 16000
const SAMPLES_A_FRAME = 576
const MOST_FRAMES = LONGEST_RECORDING * SAMPLE_RATE / SAMPLES_A_FRAME
// What an encoder writes when asked for 16 kHz speech; index 0 would be a free format, which no encoder of the app uses.
const KBITS = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160]

/** The length of the ID3v2 tag that some encoders put before the sound. */
function tagLength(bytes: Uint8Array) {
  if (bytes.length < 10 || String.fromCharCode(...bytes.subarray(0, 3)) !== 'ID3') return 0
  const size = [6, 7, 8, 9].reduce((sum, i) => sum << 7 | bytes[i] & 0x7f, 0)
  const hasFooter = bytes[3] === 4 && bytes[5] & 0x10
  return 10 + size + (hasFooter ? 10 : 0)
}

/** The length of the frame that begins there, if it is MPEG-2 Layer III, 16 kHz, mono. */
function frameLength(bytes: Uint8Array, at: number) {
  const [sync, version, rates, mode] = bytes.subarray(at, at + 4)
  const isSpeech = sync === 0xff && (version & 0xfe) === 0xf2 && (rates & 0x0c) === 0x08 && mode >> 6 === 3
  const kbits = KBITS[rates >> 4]
  return isSpeech && kbits ? Math.floor(SAMPLES_A_FRAME / 8 * kbits * 1000 / SAMPLE_RATE) + (rates >> 1 & 1) : 0
}

/** The frames one after the other, up to the first byte that belongs to none. The last one may have been cut off. */
export function framesOf(bytes: Uint8Array): Uint8Array[] {
  const frames: Uint8Array[] = []
  let at = tagLength(bytes)
  for (let length; frames.length < MOST_FRAMES && (length = frameLength(bytes, at)); at += length) frames.push(bytes.subarray(at, at + length))
  return frames
}

const lengthOf = (frames: Uint8Array[]) => frames.reduce((sum, frame) => sum + frame.length, 0)

/** Whether the whole file is what the service takes, and not just its first bytes. */
export function isSpeechRecording(bytes: Uint8Array) {
  const length = lengthOf(framesOf(bytes))
  // Some encoders append a tag of 128 bytes.
  return length > 0 && tagLength(bytes) + length >= bytes.length - 128
}

const HEADER = 4

/** How many bits of a frame are sound. None are in silence, and in a frame that only tells how long the recording is. */
const soundBits = (frame: Uint8Array) => (frame[HEADER + 1]! & 0x7f) << 5 | frame[HEADER + 2]! >> 3

/** What is heard in a recording, whatever stands around it, up to the last frame. */
export const soundIn = (bytes: Uint8Array) => Buffer.concat(framesOf(bytes).filter(soundBits).slice(0, -1).map(frame => frame.subarray(HEADER)))

const SIDE_INFORMATION = 13

/** Several recordings as one. What says how long the first is would make players stop after it. */
export function joinRecordings(recordings: Uint8Array[]) {
  return Buffer.concat(recordings.map((bytes) => {
    const start = tagLength(bytes)
    const name = String.fromCharCode(...bytes.subarray(start + SIDE_INFORMATION, start + SIDE_INFORMATION + 4))
    return bytes.subarray(name === 'Xing' || name === 'Info' ? start + frameLength(bytes, start) : start)
  }))
}

export async function decodeRecording(bytes: Uint8Array): Promise<Float32Array> {
  const decoder = new MPEGDecoder()
  await decoder.ready
  try {
    return decoder.decode(bytes).channelData[0] ?? new Float32Array()
  }
  finally {
    decoder.free()
  }
}
