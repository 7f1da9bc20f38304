import { readFile } from 'node:fs/promises'
import { isRead, readingsOf } from '../../content/readings.ts'
import type { Text } from '../../content/texts.ts'
import { remembered } from '../../remembered.ts'

/** A voice that stops between two lines is silent for longer than this. */
const LEAD = 150
/** What the encoder puts before the sound. */
const ENCODER_DELAY = 50

const editionOf = remembered((text: Text) => readingsOf(text)[0]!.edition)
const addressOf = (text: Text, part: string | number) => `/yw-static/ebook/clips/${text.name}/${part}-${editionOf(text)}.mp3`
export const headingAddress = (text: Text) => isRead(text) ? addressOf(text, 'title') : ''
export const clipAddress = (text: Text, paragraph: number) => addressOf(text, paragraph)

interface Frame { start: number, end: number }

const BIT_RATES = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160]
const SAMPLE_RATES = [22050, 24000, 16000]
const SAMPLES = 576

/** Where the frames of a recording lie. All of ours are MPEG-2, layer III. */
function framesOf(bytes: Buffer): { frames: Frame[], length: number } {
  const tag = bytes.toString('latin1', 0, 3) === 'ID3' ? 10 + [6, 7, 8, 9].reduce((size, place) => size * 128 + bytes[place]!, 0) : 0
  const frames: Frame[] = []
  let rate = SAMPLE_RATES[0]!
  for (let start = tag; start + 4 < bytes.length;) {
    const header = bytes.readUInt32BE(start)
    if (header >>> 16 !== 0xfff3) throw new Error(`No sound begins at byte ${start}`)
    rate = SAMPLE_RATES[header >>> 10 & 3]!
    const size = Math.floor(SAMPLES / 8 * BIT_RATES[header >>> 12 & 15]! * 1000 / rate) + (header >>> 9 & 1)
    frames.push({ start, end: start + size })
    start += size
  }
  // The first one only describes the others.
  return { frames: frames.slice(1), length: SAMPLES / rate * 1000 }
}

/** One line of a reading as a sound of its own, by the name in its address. It begins a little early: a frame may need the one before it. */
export async function cutClip(text: Text, name: string): Promise<Buffer | undefined> {
  const [part] = name.split('-')
  const reading = readingsOf(text)[0]
  const starts = reading?.krc.map(line => line[0]?.start ?? 0) ?? []
  const line = part === 'title' ? -1 : Number(part)
  if (!reading || !(line in starts) && line !== -1) return
  const from = line < 0 ? 0 : starts[line]! - LEAD
  const to = (starts[line + 1] ?? reading.length + LEAD) - LEAD

  const bytes = await readFile(new URL(`../../content/files${reading.file}`, import.meta.url))
  const { frames, length } = framesOf(bytes)
  const frameAt = (time: number) => Math.floor((time + ENCODER_DELAY) / length)
  const cut = frames.slice(frameAt(from), frameAt(to) + 1)
  return cut.length ? bytes.subarray(cut[0]!.start, cut.at(-1)!.end) : undefined
}
