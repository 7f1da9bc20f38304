import { SAMPLE_RATE } from './recording.ts'
import { toneDistances } from './tones.ts'
import { halve, voiceAt } from './voice.ts'

export interface Syllable {
  /** The loudest moment, in seconds. */
  at: number
  /** Decibels against the whole reading's loud moments. */
  level: number
  clarity: number
  /** How far it sounds from each of the four tones, where that can be told. */
  tones?: number[]
}

export interface Heard {
  seconds: number
  /** The reading's loud moments, in decibels below full scale. */
  loudness: number
  syllables: Syllable[]
}

const STEP = 0.01
const HOP = SAMPLE_RATE * STEP
/** Between two vowels the sound drops at least that far. */
const DIP = 2.5
const QUIET = 25
const VOICED = 0.55
const VOWEL_FALL = 8
const ENOUGH_TO_KNOW_A_VOICE = 4

/** How loud the vowels are, a value every hundredth of a second: above 900 Hz there is more hiss than voice. */
function vowelLevels(samples: Float32Array) {
  const keep = Math.exp(-2 * Math.PI * 900 / SAMPLE_RATE)
  let once = 0, twice = 0
  const energy = Array.from({ length: Math.floor(samples.length / HOP) }, (_, step) => {
    let sum = 0
    for (let i = step * HOP; i < (step + 1) * HOP; i++) {
      once = keep * once + (1 - keep) * samples[i]
      twice = keep * twice + (1 - keep) * once
      sum += twice * twice
    }
    return sum / HOP
  })
  const weights = [1, 2, 3, 4, 5, 4, 3, 2, 1]
  return energy.map((_, i) => {
    const sum = weights.reduce((total, weight, k) => total + weight * (energy[i + k - 4] ?? 0), 0)
    return 10 * Math.log10(sum / 25 + 1e-10)
  })
}

/** The tops of the curve that have a dip before and after them. */
function tops(levels: number[]) {
  const found: number[] = []
  let [highest, lowest, rising] = [0, 0, true]
  levels.forEach((level, i) => {
    if (rising) {
      if (level > levels[highest]) highest = i
      if (level > levels[highest] - DIP) return
      found.push(highest)
      rising = false
      lowest = i
    }
    else {
      if (level < levels[lowest]) lowest = i
      if (level < levels[lowest] + DIP) return
      rising = true
      highest = i
    }
  })
  return rising && levels.length ? [...found, highest] : found
}

/** How far the vowel around a top reaches: to where it has faded, or to where the next one rises. */
function reach(levels: number[], top: number, direction: 1 | -1) {
  let at = top
  while (levels[at + direction] > levels[top] - VOWEL_FALL && levels[at + direction] < levels[at] + 0.3) at += direction
  return at
}

const middle = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1]

export function hearSyllables(samples: Float32Array): Heard {
  const levels = vowelLevels(samples)
  const loudness = [...levels].sort((a, b) => b - a)[Math.floor(levels.length / 20)] ?? -100
  const halved = halve(samples)

  const voiced = tops(levels)
    .filter(top => levels[top] > loudness - QUIET)
    .map((top) => {
      const [from, to] = [reach(levels, top, -1), reach(levels, top, 1)]
      const steps = [0.1, 0.4, 0.65, 0.9].map(part => voiceAt(halved, (from + part * (to - from) + 0.5) * STEP))
      return { top, clarity: Math.max(...steps.map(step => step.clarity)), melody: steps.filter(step => step.clarity > VOICED).map(step => step.pitch) }
    })
    .filter(({ clarity }) => clarity > VOICED)

  const speakersMiddle = voiced.length < ENOUGH_TO_KNOW_A_VOICE ? undefined : middle(voiced.flatMap(({ melody }) => melody))
  return {
    seconds: samples.length / SAMPLE_RATE,
    loudness,
    syllables: voiced.map(({ top, clarity, melody }) => ({ at: top * STEP, level: levels[top] - loudness, clarity, tones: toneDistances(melody, speakersMiddle) })),
  }
}
