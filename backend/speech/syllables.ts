import { articulationOf } from './articulation.ts'
import { AS_LOUD, ENOUGH_SYLLABLES, LONGEST_WORD, MERE_NOISE } from './limits.ts'
import { type Melody, melodyOf, melodyOfLine, type Note, speakersMiddle } from './melody.ts'
import { SAMPLE_RATE } from './recording.ts'
import { decibels, type Spectrum, STEP } from './spectrum.ts'
import { halve, pitchLine, voiceAt, withoutHum } from './voice.ts'

export interface Syllable {
  /** The loudest moment, in seconds, and where the vowel begins and ends. */
  at: number
  from: number
  to: number
  /** Decibels against the whole reading's loud moments. */
  level: number
  clarity: number
  /** The course of the pitch, where there is a voice nearly all the way. */
  melody?: Melody
  articulation: number[][]
}

export interface Heard {
  /** The reading's loud moments, in decibels below full scale. */
  loudness: number
  /** Decibels between loud and quiet moments. */
  contrast: number
  /** The middle of the reader's voice in semitones, if there is one. */
  pitch?: number
  syllables: Syllable[]
}

/** The part of a syllable in which its vowel sounds. */
export interface Vowel { top: number, from: number, to: number }

/** Between two vowels the sound drops at least that far. */
const DIP = 2.5
const QUIET = 25
const VOICED = 0.45
const VOWEL_FALL = 8
const SOUND_FALL = 11
const PLACES = [-0.9, -0.6, -0.3, 0, 0.3, 0.6, 0.9]

/** How loud something is, moment by moment, smoothed so that a trembling voice has one top. */
function levelsOf({ moments }: Spectrum, powerAt: (moment: number) => number) {
  const power = Array.from({ length: moments }, (_, moment) => powerAt(moment))
  const weights = [1, 2, 3, 4, 5, 4, 3, 2, 1]
  return power.map((_, i) => decibels(weights.reduce((total, weight, k) => total + weight * (power[i + k - 4] ?? 0), 0) / 25))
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

/** The value that this share of them lies below. */
const quantile = (values: ArrayLike<number>, share: number) => Float64Array.from(values).sort()[Math.floor(values.length * share)] ?? -100

/** The power of one stretch of so many samples after the other. */
function powersOf(samples: Float32Array, length: number) {
  const powers = new Float64Array(Math.floor(samples.length / length))
  for (let i = 0; i < powers.length * length; i++) powers[Math.floor(i / length)] += samples[i] ** 2
  return powers
}

/** Seconds in which a single character is heard, also with "嗯…" before it. */
const STRETCH = 4

/** A single character is in the middle of the loudest stretch. What sounds further away is somebody else, or the room. */
export function loudestStretch(samples: Float32Array) {
  const [hop, half] = [SAMPLE_RATE * STEP, STRETCH / 2 / STEP]
  const levels = powersOf(withoutHum(halve(samples)), hop / 2).map(Math.sqrt)
  const loudness = levels.map((_, middle) => {
    let sum = 0
    // Squares, as with weights that fall evenly the stretch would end between "嗯…" and the character.
    for (let away = 1 - half; away < half; away++) sum += (levels[middle + away] ?? 0) * (half ** 2 - away ** 2)
    return sum
  })
  const middle = loudness.indexOf(Math.max(...loudness))
  return samples.subarray(hop * Math.max(0, middle - half), hop * (middle + half))
}

function contrastOf(samples: Float32Array) {
  const length = SAMPLE_RATE / 50
  const levels = powersOf(samples, length).map(power => decibels(power / length))
  return quantile(levels, 0.9) - quantile(levels, 0.08)
}

/** A single syllable may fade and swell again: a third tone does in its middle, and many do before n and ng. */
function wholeSound(levels: number[], top: number): Vowel {
  let [from, to] = [top, top]
  while (levels[from - 1] > levels[top] - SOUND_FALL) from--
  while (levels[to + 1] > levels[top] - SOUND_FALL) to++
  return { top, from, to }
}

const notesOf = (halved: Float32Array, { from, to }: Vowel) =>
  PLACES.map(place => ({ place, ...voiceAt(halved, ((from + to + place * (to - from)) / 2 + 0.5) * STEP) }))

/** Each syllable of a word with all of its sound, up to the quietest moment between it and its neighbour. */
function soundsOfWord(levels: number[], tops: number[]) {
  const valleys = tops.slice(1).map((top, i) => levels.indexOf(Math.min(...levels.slice(tops[i], top)), tops[i]))
  return tops.map((top, i) => {
    const { from, to } = wholeSound(levels, top)
    return { from: Math.max(from, valleys[i - 1] ?? 0), to: Math.min(to, valleys[i] ?? to) }
  })
}

function melodiesOf(halved: Float32Array, levels: number[], voiced: { top: number, notes: Note[] }[], expected: number) {
  if (expected > LONGEST_WORD) {
    const middle = speakersMiddle(voiced.map(({ notes }) => notes))
    return voiced.map(({ notes }) => melodyOf(notes, middle))
  }
  const tops = voiced.map(({ top }) => top)
  const humless = withoutHum(halved)
  return (expected > 1 ? soundsOfWord(levels, tops) : tops.map(top => wholeSound(levels, top)))
    .map(({ from, to }) => melodyOfLine(pitchLine(humless, Array.from({ length: to - from + 1 }, (_, i) => (from + i) * STEP))))
}

/** In hertz. A voice swells in all of these bands at once, noise now in this one and now in that. */
const BANDS = [[150, 350], [350, 800], [800, 1800], [1800, 3800]] as const

/** Seconds. A tap on the phone is louder than a fan, but over sooner. */
const SHORTEST_VOWEL = 0.12

function isMereNoise(spectrum: Spectrum) {
  const levels = levelsOf(spectrum, moment => 10 ** (BANDS.reduce((sum, [from, to]) => sum + spectrum.band(moment, from, to), 0) / BANDS.length / 10))
  return quantile(levels, 1 - SHORTEST_VOWEL / STEP / levels.length) - quantile(levels, 0.2) < MERE_NOISE
}

/**
 * Whoever reads is louder than what else sounds, but not in each syllable: 太阳 may be said twice, a character be softer than the "嗯…" beside it, and a
 * poem than its title. So the middle one of as many as are to be read tells how loud the reader is.
 */
function readersOwn<Voiced extends Vowel>(voiced: Voiced[], levels: number[], expected: number) {
  const loudest = voiced.map(({ top }) => levels[top]).sort((one, other) => other - one).slice(0, expected)
  const softest = Math.min(loudest[(loudest.length - 1) >> 1] - AS_LOUD, loudest.at(-1)!)
  const loud = voiced.filter(({ top }) => levels[top] >= softest)
  return expected > LONGEST_WORD ? loud : voiced.slice(voiced.indexOf(loud[0]), voiced.indexOf(loud.at(-1)!) + 1)
}

/** `expected`: how many syllables are to be read. A single one has the melody of the whole sound. `isAnybody`: also what is much softer than the reader. */
export function hearSyllables(samples: Float32Array, spectrum: Spectrum, expected: number, isAnybody = false): Heard {
  const levels = levelsOf(spectrum, moment => spectrum.vowel(moment))
  const loudness = quantile(levels, 0.95)
  const halved = halve(samples)

  const voiced = (expected < ENOUGH_SYLLABLES && isMereNoise(spectrum) ? [] : tops(levels))
    .filter(top => levels[top] > loudness - QUIET)
    .map((top) => {
      const [from, to] = [reach(levels, top, -1), reach(levels, top, 1)]
      const notes = notesOf(halved, expected === 1 ? wholeSound(levels, top) : { top, from, to })
      return { top, from, to, notes, clarity: Math.max(...notes.map(note => note.clarity)) }
    })
    .filter(({ clarity }) => clarity > VOICED)

  const isText = expected > LONGEST_WORD
  const read = isAnybody ? voiced : readersOwn(voiced, levels, expected)
  // A slow third tone is often heard as two syllables, and "嗯…" as one. Then nobody can say which melody of a word is whose.
  const melodies = isText || expected === 1 || voiced.length === expected ? melodiesOf(halved, levels, read, expected) : []
  return {
    loudness,
    contrast: contrastOf(samples),
    pitch: speakersMiddle(read.map(({ notes }) => notes)),
    syllables: read.map((vowel, i) => ({
      at: vowel.top * STEP,
      from: vowel.from * STEP,
      to: vowel.to * STEP,
      level: levels[vowel.top] - loudness,
      clarity: vowel.clarity,
      melody: melodies[i],
      articulation: articulationOf(spectrum, vowel, levels[vowel.top], read[i - 1]),
    })),
  }
}
