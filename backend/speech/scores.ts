import { align } from './alignment.ts'
import type { Expected } from './reference.ts'
import type { Heard, Syllable } from './syllables.ts'

export interface ItemScore {
  /** How it was said, and how well its tone was met. */
  phn: number
  tone: number
  initial: number
  final: number
  overall: number
  missing: boolean
  soundsLike?: number
}

export interface ReadingScore {
  overall: number
  accuracy: number
  fluency: number
  integrity: number
  items: ItemScore[]
  /** What was wrong with the recording itself, as one of `audioTips`. */
  tip?: number
}

/** Vowels softer than that, in decibels below full scale, can't be judged. */
const AUDIBLE = -50
const TOO_SOFT = -45
const COMFORTABLE = -32
/** Two syllables that melt into their neighbours were still read; three in a row were left out. */
const MELTED = 2
const MELTED_SCORE = 68
const LONG_PAUSE = 1.3
const HURRIED = 0.15

const mean = (values: number[]) => values.length ? values.reduce((sum, value) => sum + value, 0) / values.length : 0
const over = (value: number, limit: number) => Math.max(0, value - limit)
const score = (value: number) => Math.round(Math.min(100, Math.max(0, value)))

export const isAudible = ({ loudness, syllables }: Heard) => loudness > AUDIBLE && syllables.length > 0

/** What the app tells who has read a single word and can't be judged by it. */
export const audioTips = { soft: 90003, unclear: 90005, silent: 90007 } as const

export function audioTip({ loudness, syllables }: Heard) {
  if (loudness < AUDIBLE) return audioTips.silent
  if (!syllables.length) return audioTips.unclear
  return loudness < TOO_SOFT ? audioTips.soft : undefined
}

function pronunciation({ level, clarity }: Syllable, loudness: number) {
  const soft = Math.min(25, 3 * over(-6, level)) + 2 * over(COMFORTABLE, loudness)
  const unclear = 90 * over(0.92, clarity)
  return 3 + soft + unclear
}

function toneOff({ tone }: Expected, { tones }: Syllable) {
  return tone && tones ? tones[tone - 1] - Math.min(...tones) : 0
}

/** What is taken off grows with the strictness: nothing extra at looseness 9, half as much again at 1. */
function scoreItem(expected: Expected, syllable: Syllable, loudness: number, strictness: number): ItemScore {
  const off = toneOff(expected, syllable)
  const phn = score(100 - strictness * pronunciation(syllable, loudness))
  const tone = score(96 - strictness * Math.min(60, 14 * off))
  const soundsLike = off > 1 ? syllable.tones!.indexOf(Math.min(...syllable.tones!)) + 1 : expected.tone
  return { phn, tone, initial: phn, final: phn, overall: score(0.75 * phn + 0.25 * tone), missing: false, soundsLike }
}

const left: ItemScore = { phn: 0, tone: 0, initial: 0, final: 0, overall: 0, missing: true }
const melted: ItemScore = { phn: MELTED_SCORE, tone: MELTED_SCORE, initial: MELTED_SCORE, final: MELTED_SCORE, overall: MELTED_SCORE, missing: false }

/** The length of the run of unheard items around each item. */
function gaps(found: (Syllable | undefined)[]) {
  const lengths = found.map(() => 0)
  let start = 0
  found.forEach((syllable, i) => {
    if (syllable) start = i + 1
    else lengths.fill(i + 1 - start, start, i + 1)
  })
  return lengths
}

function fluencyOf(syllables: Syllable[], strictness: number) {
  const rests = syllables.slice(1).map((syllable, i) => syllable.at - syllables[i].at)
  const pauses = rests.reduce((sum, rest) => sum + over(rest, LONG_PAUSE), 0)
  const hurry = over(HURRIED, mean(rests.filter(rest => rest < LONG_PAUSE)) || 1)
  return score(96 - strictness * (Math.min(50, 60 * pauses / (syllables.length || 1) + 4 * pauses) + 500 * hurry))
}

export function scoreReading(expected: Expected[], heard: Heard, looseness: number): ReadingScore {
  const strictness = 1 + (9 - looseness) / 16
  const found = align(expected, heard.syllables)
  const gapLengths = gaps(found)
  const items = found.map((syllable, i) => {
    if (syllable) return scoreItem(expected[i], syllable, heard.loudness, strictness)
    return gapLengths[i] > MELTED || gapLengths[i] === found.length ? left : melted
  })

  const said = items.filter(item => !item.missing)
  const accuracy = mean(said.map(item => item.overall))
  const fluency = fluencyOf(heard.syllables, strictness)
  const integrity = 100 * said.length / items.length
  return {
    overall: score((0.8 * accuracy + 0.2 * fluency) * integrity / 100),
    accuracy: score(accuracy),
    fluency,
    integrity: score(integrity),
    items,
  }
}
