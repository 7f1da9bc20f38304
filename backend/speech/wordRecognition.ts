import { type Passing, passingAlone } from './accents.ts'
import { finals, initials, listen, MOMENT, type Moment } from './ear.ts'
import { ANOTHER_WORD } from './limits.ts'
import { joinTouching, type Missed } from './recognition.ts'
import type { Expected } from './reference.ts'
import { soundOf } from './sounds.ts'
import type { Spectrum } from './spectrum.ts'
import type { Heard, Syllable } from './syllables.ts'

/** How unlike each sound is to every other, on the scale of the ear's answers. */
const unlikenessOf = (qualities: number[][], weight: number) =>
  qualities.map(one => qualities.map(other => weight * one.reduce((sum, value, i) => sum + Math.abs(value - other[i]), 0)))

const unlikeInitials = unlikenessOf(initials.map(initial => soundOf({ initial, final: 'a' }).slice(2, 4)), 0.7)
const unlikeFinals = unlikenessOf(finals.map(final => soundOf({ final }).slice(4)), 2.7)

/** How little it takes for one of these sounds to have been said: who said what the ear heard instead said nearly the same. */
const distanceTo = (sounds: number[], distances: Float64Array, unlike: number[][]) =>
  Math.min(...distances.map((distance, heard) => distance + Math.min(...sounds.map(sound => unlike[heard][sound]))))

/** Initials are short, and the ear often takes one for another. */
const INITIAL_SHARE = 0.6

/** What it costs to hear a character at that moment, in the reading that fits best. */
const costAt = (moment: Moment, readings: Passing[]) =>
  Math.min(...readings.map(sounds => distanceTo(sounds.finals, moment.finals, unlikeFinals) + INITIAL_SHARE * distanceTo(sounds.initials, moment.initials, unlikeInitials)))

/**
 * What a clear syllable between those of a word costs, as a part of its clearness: in a question such as "妈妈，这个怎么读？" many words are found
 * with others in between. With 0.5, 7 in 100 right words with talk in their middle are taken for others, and 1 with this. Who reads the first
 * character and asks for the rest nearly always passes: for 227 of 240 words, and with 0 for 238.
 */
const BETWEEN = 0.25

/** What it costs at least to hear these characters one after the other. What is said before and after them costs nothing. */
function costOf(characters: Passing[][], moments: Moment[]) {
  /** The same for the first so many of them, up to here. */
  const costs = [0, ...characters.map(() => Infinity)]
  for (const moment of moments) {
    // The last one first, as no two are said at one moment.
    for (let count = characters.length; count > 0; count--) {
      const passing = count < characters.length ? BETWEEN * Math.max(0, moment.there) : 0
      costs[count] = Math.min(costs[count] + passing, costs[count - 1] + Math.max(0, -moment.there) + costAt(moment, characters[count - 1]))
    }
  }
  return costs.at(-1)!
}

/** Seconds beside the reader's vowels in which a soft last syllable may be. Further away others talk, and have some syllable of any word. */
const BESIDE = 0.5
/** The same where fewer vowels than characters were found: the last one is often soft, and said after a pause. */
const FAR_BESIDE = 1.2

/** From which moment to which a word of so many characters may have been said. */
function stretchAround(vowels: Syllable[], characters: number) {
  const beside = joinTouching(vowels).length < characters ? FAR_BESIDE : BESIDE
  return [vowels[0].from - beside, vowels.at(-1)!.to + beside].map(time => Math.max(0, Math.round(time / MOMENT)))
}

/** Men are told more clearly if they sound as if from a smaller head, and children from a larger one. The other way round more wrong words pass. */
const [SMALLER_HEAD, LARGER_HEAD] = [0.87, 1.15]
/** In semitones: men speak deeper, children higher. */
const HIGH = 12 * Math.log2(200)

/**
 * How far a word is behind what fits better, for each of its characters. They are looked for where all together fit best: by itself too many a right
 * one is in doubt.
 */
export function recogniseWord(spectrum: Spectrum, { syllables, pitch = 0 }: Heard, expected: Expected[]): { behind: number, missed?: Missed } {
  // 花儿 is one syllable, and of foreign words the ear knows nothing.
  const characters = expected.filter(({ text }, i) => i === 0 || text !== '儿').map(passingAlone).filter(readings => readings.length)
  const [from, to] = stretchAround(syllables, characters.length)
  const distanceAs = (size: number) => costOf(characters, listen(spectrum, size).slice(from, to)) / expected.length

  const asItIs = distanceAs(1)
  if (asItIs <= ANOTHER_WORD) return { behind: asItIs }
  const behind = Math.min(asItIs, distanceAs(pitch > HIGH ? LARGER_HEAD : SMALLER_HEAD))
  return { behind, missed: behind > ANOTHER_WORD ? { initial: 1, final: 1 } : undefined }
}
