import { type Passing, passingAlone, passingInText } from './accents.ts'
import { MOMENT, type Moment } from './ear.ts'
import { ANOTHER_SYLLABLE } from './limits.ts'
import type { Expected } from './reference.ts'
import type { Sound } from './sounds.ts'
import type { Syllable } from './syllables.ts'

/** How certainly initial and final were others, from 0, not at all, to 1. */
export interface Missed { initial: number, final: number }

/** How far the expected initial and final are behind those that fit best, as logarithms. */
interface Distance { initial: number, final: number }

const whole = ({ initial, final }: Distance) => initial + final

const nearest = (sounds: number[], distances: Float64Array) => sounds.reduce((least, sound) => Math.min(least, distances[sound]), Infinity)

/** Of several right readings the one counts that fits best. */
function distanceAt({ initials, finals }: Moment, readings: Passing[]): Distance {
  const [first = { initial: 0, final: 0 }, ...others] = readings.map(sounds => ({ initial: nearest(sounds.initials, initials), final: nearest(sounds.finals, finals) }))
  return others.reduce((best, next) => whole(next) < whole(best) ? next : best, first)
}

/** Seconds before its vowel in which the ear may tell a syllable. It does so at one moment; anywhere else its answer means nothing. */
const BEFORE = 0.2

const momentsOf = ({ from, to }: Syllable, moments: Moment[]) =>
  moments.slice(Math.max(0, Math.round((from - BEFORE) / MOMENT)), Math.round(to / MOMENT))

/** What doesn't fit counts up to that against a moment. With more, a wrong syllable would be looked for in the silence beside it. */
const MOST = 6

/** The distance at the moment where a syllable is told most clearly. */
function distanceWhereClearest(moments: Moment[], readings: Passing[]) {
  let [found, clearest]: [Distance, number] = [{ initial: 0, final: 0 }, -Infinity]
  for (const moment of moments) {
    const distance = distanceAt(moment, readings)
    const clearness = moment.there - Math.min(MOST, whole(distance))
    if (clearness > clearest) [found, clearest] = [distance, clearness]
  }
  return found
}

/** Seconds between two vowels that are one syllable, as i and an often are in jiān. */
const TOUCHING = 0.05

export function joinTouching(vowels: Syllable[]) {
  const joined: Syllable[] = []
  for (const vowel of vowels) {
    const last = joined.at(-1)
    if (last && vowel.from - last.to < TOUCHING) joined[joined.length - 1] = { ...last.level < vowel.level ? vowel : last, from: last.from, to: vowel.to }
    else joined.push(vowel)
  }
  return joined
}

/** What an initial or a final has of the whole distance when it was another one, too. With more, many other syllables keep a right half, and 73 points. */
const GUILTY = 0.2

function missedAt(distance: Distance): Missed {
  const [doubted, certain] = ANOTHER_SYLLABLE
  const certainty = Math.min(1, Math.max(0, (whole(distance) - doubted) / (certain - doubted)))
  const missed = (part: number) => part > GUILTY * whole(distance) ? certainty : 0
  return { initial: missed(distance.initial), final: missed(distance.final) }
}

/** For each syllable that was said, how far a single character is behind what fits better there, and how certainly its initial and its final were others. */
export function recogniseCharacter(moments: Moment[], heard: Syllable[], expected: Expected) {
  const readings = passingAlone(expected)
  return joinTouching(heard).map((syllable) => {
    const distance = distanceWhereClearest(momentsOf(syllable, moments), readings)
    return { syllable, behind: whole(distance), missed: missedAt(distance) }
  })
}

/** A moment at which a syllable is so much less likely than at the clearest one tells nothing. */
const UNCLEAR = 10

/** About what `likeness` gives to a sound that fits best, and to one that can't have been said there. */
const [BEST, WORST] = [4, -3]

/** How well each sound fits each syllable of a text. Foreign words fit neither well nor badly. */
export function likenessByEar(moments: Moment[], syllables: Syllable[], sounds: Sound[]) {
  const readings = sounds.map(passingInText)
  return syllables.map((syllable) => {
    const near = momentsOf(syllable, moments)
    const clearest = Math.max(...near.map(({ there }) => there))
    const telling = near.filter(({ there }) => there > clearest - UNCLEAR)
    return readings.map((reading) => {
      if (!reading.length) return 0
      const distance = Math.min(...telling.map(moment => clearest - moment.there + whole(distanceAt(moment, reading))))
      return Math.max(WORST, BEST - distance / 2)
    })
  })
}
