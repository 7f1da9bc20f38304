import { ENOUGH_SYLLABLES, LIVELY, LONGEST_WORD, OTHER_TONE } from './limits.ts'
import { median } from './melody.ts'
import type { Missed } from './recognition.ts'
import type { Expected } from './reference.ts'
import type { Heard, Syllable } from './syllables.ts'
import { heardTone, liveliness } from './tones.ts'

export interface ItemScore {
  /** How it was said, and how well its tone was met. */
  phn: number
  tone: number
  initial: number
  final: number
  overall: number
  missing: boolean
  /** The ear heard another syllable. */
  isAnother?: boolean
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

/** Two syllables that melt into their neighbours were still read; three in a row were left out. */
const MELTED = 2
const MELTED_SCORE = 80
const LONG_PAUSE = 1.3
/** Seconds of silence between most vowels of who says each character by itself: 0.38 and more. In slow readings it is 0.24 at most. Who halts for longer than this is less fluent, and none of a text's tones is called wrong. */
const HALTING = 0.3
/** Seconds of repeating that cost nothing, and those that a missing character explains. */
const FORGIVEN = 0.3
const SKIPPED = 0.5
const HURRIED = 0.15
/** What a clearly wrong tone costs, and reading in one tone throughout. */
const WRONG_TONE = 40
const NO_MELODY = 45
/** What a word loses for an initial or a final that was certainly another one. */
const MISSED_PART = 60
const TONE_SHARE = 0.4

const mean = (values: number[]) => values.length ? values.reduce((sum, value) => sum + value, 0) / values.length : 0
const over = (value: number, limit: number) => Math.max(0, value - limit)
const share = (value: number) => Math.min(1, Math.max(0, value))
const score = (value: number) => Math.round(100 * share(value / 100))

function pronunciation({ level, clarity }: Syllable) {
  const soft = Math.min(25, 3 * over(-6, level))
  const unclear = 90 * over(0.92, clarity)
  return 3 + soft + unclear
}

/** Of these initials the app says that the tongue was misplaced if they have less than that. Nobody here can hear it. */
const TONGUE_TIP = /^([zcs]h?|r)$/
const MISPLACED_BELOW = 60

const withoutTongue = (item: ItemScore, { initial = '' }: Expected): ItemScore =>
  TONGUE_TIP.test(initial) ? { ...item, initial: Math.max(MISPLACED_BELOW, item.initial) } : item

/** The app calls an initial or a final weak by its points. Many right ones are soft, so only what the ear heard as another one lacks any. */
const withoutSoftness = (item: ItemScore, missed: Missed): ItemScore =>
  item.missing ? item : { ...item, initial: missed.initial ? item.initial : 100, final: missed.final ? item.final : 100 }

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

/** Seconds beyond what a breath takes, from one sound to the next. */
const waiting = (syllables: Syllable[]) =>
  syllables.slice(1).reduce((sum, { at }, i) => sum + over(at - syllables[i].at, LONG_PAUSE), 0)

/** Seconds in which the reader spoke, but the text didn't go on, as when a line is begun twice. Where characters are missing, something else may have been heard in their place. */
function repeating(found: (Syllable | undefined)[], silence: number) {
  const read = found.filter(syllable => !!syllable)
  return over(waiting(read) - silence, FORGIVEN + SKIPPED * (found.length - read.length))
}

/** Seconds of silence between most vowels, beyond what consonants take. */
const halting = (syllables: Syllable[]) =>
  over(median(syllables.slice(1).map(({ from }, i) => from - syllables[i].to)) ?? 0, HALTING)

/** A third tone is often heard as two syllables. Without the pauses, those would be all the rests of who says each character by itself. */
const hurry = (syllables: Syllable[]) =>
  over(HURRIED, mean(syllables.slice(1).map(({ at }, i) => Math.min(LONG_PAUSE, at - syllables[i].at))) || 1)

function fluencyOf(found: (Syllable | undefined)[], syllables: Syllable[], strictness: number) {
  const silence = waiting(syllables)
  const repeated = repeating(found, silence)
  // Who says each character by itself waits after each, and seems to begin again there: that counts once.
  const lost = Math.max(
    Math.min(50, silence * (4 + 60 / (syllables.length || 1))),
    Math.min(35, repeated * (8 + 180 / (syllables.length || 1))),
    Math.min(40, 250 * halting(syllables)),
  ) + 500 * hurry(syllables)
  return score(96 - strictness * lost)
}

/** What one tone throughout costs. A few syllables can't tell. */
function flatnessOf(expected: Expected[], found: (Syllable | undefined)[]) {
  const read = expected.map(({ tone }, i) => ({ tone, melody: found[i]?.melody }))
  return read.filter(({ melody }) => melody).length < ENOUGH_SYLLABLES ? 0 : NO_MELODY * share(1 - liveliness(read) / LIVELY)
}

/** In which tone each character was heard, and how much better that fits than the expected one. */
function tonesOf(expected: Expected[], found: (Syllable | undefined)[], { syllables }: Heard, isAnotherWord: boolean) {
  // For texts only the tones of running speech are known, and who says each character by itself has others. So none of those is called wrong, but all together tell.
  const mostOff = found.length > LONGEST_WORD && halting(syllables) ? OTHER_TONE : Infinity
  return expected.map((item, i) => {
    const heard = heardTone(isAnotherWord ? undefined : found[i]?.melody, item, expected[i + 1])
    const off = Math.min(mostOff, heard.off)
    return { off, soundsLike: off > OTHER_TONE ? heard.tone : item.tone }
  })
}

/** `found` has the syllable in which each expected item was heard, `missed` what the ear missed in a character or a word. What is taken off grows with the strictness: half as much again at looseness 1. */
export function scoreReading(expected: Expected[], found: (Syllable | undefined)[], heard: Heard, looseness: number, missed: Missed = { initial: 0, final: 0 }): ReadingScore {
  const strictness = 1 + (9 - looseness) / 16
  const gapLengths = gaps(found)
  const isAnother = missed.initial + missed.final > 0
  // Of a single character the tone counts all the same: a slight doubt would make a wrong one free.
  const tones = tonesOf(expected, found, heard, isAnother && found.length > 1)
  const flatness = flatnessOf(expected, found)

  const items = found.map((syllable, i): ItemScore => {
    const { off, soundsLike } = tones[i]
    if (!syllable) return gapLengths[i] > MELTED || gapLengths[i] === found.length ? left : { ...melted, isAnother, soundsLike }
    const part = (certainty: number) => score(100 - strictness * (pronunciation(syllable) + MISSED_PART * certainty))
    const [initial, final] = [part(missed.initial), part(missed.final)]
    const phn = score((initial + final) / 2)
    const tone = score(97 - strictness * (flatness + WRONG_TONE * share(off / OTHER_TONE - 0.4)))
    // The right tone of another syllable is worth no more than that syllable.
    const unearned = Math.max(missed.initial, missed.final) * over(tone, phn)
    const overall = score((1 - TONE_SHARE) * phn + TONE_SHARE * (tone - unearned))
    return { phn, initial, final, tone, overall, missing: false, isAnother, soundsLike }
  })

  const said = items.filter(item => !item.missing)
  const accuracy = mean(said.map(item => item.overall))
  // What sounds beside a single character, as the character once more or somebody else in the room, makes it no less fluent.
  const fluency = fluencyOf(found, found.length > 1 ? heard.syllables : [], strictness)
  const integrity = 100 * said.length / items.length
  return {
    overall: score((0.8 * accuracy + 0.2 * fluency) * integrity / 100),
    accuracy: score(accuracy),
    fluency,
    integrity: score(integrity),
    items: items.map((item, i) => withoutTongue(withoutSoftness(item, missed), expected[i])),
  }
}
