import { SAMPLE_RATE } from './recording.ts'

/** Half the rate is enough to hear a pitch and takes a quarter of the work. */
const RATE = SAMPLE_RATE / 2
const WINDOW = RATE * 0.04
/** From a shouting child to the low tones of a grandfather. */
const [HIGHEST, LOWEST] = [600, 48]
const FIRST_LAG = Math.floor(RATE / HIGHEST)
const LAST_LAG = Math.ceil(RATE / LOWEST)

export const halve = (samples: Float32Array) =>
  Float32Array.from({ length: samples.length >> 1 }, (_, i) => (samples[2 * i] + samples[2 * i + 1]) / 2)

/** How much the sound is like itself, one lag after the other; the first and the last are only there to find tops between them. */
function likeness(halved: Float32Array, start: number) {
  const values = new Float64Array(LAST_LAG - FIRST_LAG + 3)
  const power = (from: number) => halved.subarray(from, from + WINDOW).reduce((sum, value) => sum + value ** 2, 0)
  const here = power(start)
  let there = power(start + FIRST_LAG - 1)
  for (let i = 0; i < values.length; i++) {
    const lag = FIRST_LAG - 1 + i
    let product = 0
    for (let at = start; at < start + WINDOW; at++) product += halved[at] * halved[at + lag]
    values[i] = product / Math.sqrt(here * there + 1e-12)
    there += halved[start + lag + WINDOW] ** 2 - halved[start + lag] ** 2
  }
  return values
}

/** A voice is also like itself after two or three periods, and a deep one rings inside its own; so there may be several pitches, the highest first. */
export interface Voice {
  /** 0 is noise, 1 a clear vowel. */
  clarity: number
  /** In semitones. */
  pitches: number[]
}

const NEARLY_AS_GOOD = 0.9

export function voiceAt(halved: Float32Array, second: number): Voice {
  const start = Math.max(0, Math.round(second * RATE - WINDOW / 2))
  if (start + WINDOW + LAST_LAG + 2 > halved.length) return { clarity: 0, pitches: [] }
  const values = likeness(halved, start)
  const clarity = Math.max(...values.subarray(1, -1))
  const pitches: number[] = []
  for (let i = 1; i < values.length - 1; i++) {
    const [before, top, after] = [values[i - 1], values[i], values[i + 1]]
    if (top < NEARLY_AS_GOOD * clarity || top < before || top < after) continue
    const between = (before - after) / (2 * (before - 2 * top + after) || 1)
    pitches.push(12 * Math.log2(RATE / (FIRST_LAG - 1 + i + between)))
  }
  return { clarity, pitches }
}
