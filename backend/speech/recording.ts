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

/** Whether the whole file is what the service takes, and not just its first bytes. */
export function isSpeechRecording(bytes: Uint8Array) {
  const start = tagLength(bytes)
  let at = start
  for (let frames = 0; frames < MOST_FRAMES && at + 4 <= bytes.length; frames++) {
    const length = frameLength(bytes, at)
    if (!length) break
    at += length
  }
  // The last frame may have been cut off, and some encoders append a tag of 128 bytes.
  return at > start && at >= bytes.length - 128
}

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
