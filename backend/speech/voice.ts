import { SAMPLE_RATE } from './recording.ts'

/** Half the rate is enough to hear a pitch and takes a quarter of the work. */
const RATE = SAMPLE_RATE / 2
const WINDOW = RATE * 0.04
const [HIGHEST, LOWEST] = [500, 75]
const FIRST_LAG = Math.floor(RATE / HIGHEST)
const LAST_LAG = Math.ceil(RATE / LOWEST)

export const halve = (samples: Float32Array) =>
  Float32Array.from({ length: samples.length >> 1 }, (_, i) => (samples[2 * i] + samples[2 * i + 1]) / 2)

/** How much of a voice there is at that second (0 noise, 1 a clear vowel), and its pitch in semitones. */
export function voiceAt(halved: Float32Array, second: number) {
  const start = Math.max(0, Math.round(second * RATE - WINDOW / 2))
  if (start + WINDOW + LAST_LAG + 1 > halved.length) return { clarity: 0, pitch: 0 }
  const alike = (lag: number) => {
    let product = 0, here = 0, there = 0
    for (let i = start; i < start + WINDOW; i++) {
      product += halved[i] * halved[i + lag]
      here += halved[i] ** 2
      there += halved[i + lag] ** 2
    }
    return product / (Math.sqrt(here * there) + 1e-9)
  }
  const likeness = Array.from({ length: LAST_LAG + 2 - FIRST_LAG }, (_, i) => alike(FIRST_LAG - 1 + i))
  const clarity = Math.max(...likeness.slice(1, -1))
  // A voice is also like itself after two or three periods; the first good match is the real one.
  const peak = likeness.findIndex((value, i) => i > 0 && value > 0.9 * clarity && value >= likeness[i - 1] && value >= (likeness[i + 1] ?? 0))
  if (peak < 0) return { clarity: 0, pitch: 0 }
  const [before, top, after] = [likeness[peak - 1], likeness[peak], likeness[peak + 1] ?? 0]
  const between = (before - after) / (2 * (before - 2 * top + after) || 1)
  return { clarity, pitch: 12 * Math.log2(RATE / (FIRST_LAG - 1 + peak + between)) }
}
