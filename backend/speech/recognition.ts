import { finals, initials, listen, MOMENT, type Moment } from './ear.ts'
import { ANOTHER_SYLLABLE, ANOTHER_WORD } from './limits.ts'
import type { Expected } from './reference.ts'
import { type Sound, soundOf, spoken } from './sounds.ts'
import type { Spectrum } from './spectrum.ts'
import type { Heard, Syllable } from './syllables.ts'

/** Sounds of which each passes for the other. */
const pairs = (...sounds: string[]) => sounds.map(pair => pair.split(' '))

/** Whole regions say one for the other. That's an accent and no mistake. */
const ACCENTS = pairs('n l', 'l r', 'z zh', 'c ch', 's sh', 'f h', 'in ing', 'en eng', 'an ang', 'ian iang', 'uan uang', 'un ong')

/** How the ear hears some right zhi, chi, shi and ri: like ju, xu or xue. In texts it isn't forgiven that, or others would fit as well as the one that was read. */
const MISHEARD = [...ACCENTS, ...pairs('zh j', 'ch q', 'sh x', 'I i', 'I v', 'I ve')]
const isMisheard = ({ digits = '' }: Expected) => /^([zcs]h|r)i\d/.test(digits)

/** How far the expected initial and final are behind those that fit best, as logarithms. */
interface Behind { initial: number, final: number }

const both = ({ initial, final }: Behind) => initial + final

/** How certainly initial and final were others, from 0, not at all, to 1. */
export interface Missed { initial: number, final: number }

/** Where the ear has a sound and what passes for it. */
const placesOf = (names: string[], expected: string, alike: string[][]) =>
  [expected, ...alike.filter(sounds => sounds.includes(expected)).flat()].map(sound => names.indexOf(sound))

/** The sounds of each right reading, as the ear calls them: y and w only stand for the vowel that follows, bo rhymes with duo, and weng with dong. Of foreign words it knows nothing. */
function soundsOf(expected: Sound & Pick<Expected, 'others'>, alike: string[][]) {
  return [expected, ...expected.others ?? []].flatMap(({ initial = '', final = '' }) => {
    const sound = spoken(initial, final.replace('ü', 'v'))
    const rhyme = { o: 'uo', ueng: 'ong' }[sound] ?? sound
    return finals.includes(rhyme) ? { initials: placesOf(initials, initial.replace(/[yw]/, ''), alike), finals: placesOf(finals, rhyme, alike) } : []
  })
}

const least = (behind: Float64Array, sounds: number[]) => sounds.reduce((least, sound) => Math.min(least, behind[sound]), Infinity)

function behindAt(heard: Moment, readings: ReturnType<typeof soundsOf>): Behind {
  const [first = { initial: 0, final: 0 }, ...others] = readings.map(sounds => ({ initial: least(heard.initials, sounds.initials), final: least(heard.finals, sounds.finals) }))
  return others.reduce((best, next) => both(next) < both(best) ? next : best, first)
}

/** Seconds before its vowel in which the ear may tell a syllable. It does so at one moment; anywhere else its answer means nothing. */
const BEFORE = 0.2

const momentsOf = ({ from, to }: Syllable, moments: Moment[]) =>
  moments.slice(Math.max(0, Math.round((from - BEFORE) / MOMENT)), Math.round(to / MOMENT))

/** What doesn't fit counts up to that against a moment. With more, a wrong syllable would be looked for in the silence beside it. */
const MOST = 6

/** How far a syllable is behind at the moment where it's told most clearly. */
function behindIn(moments: Moment[], readings: ReturnType<typeof soundsOf>) {
  let [found, clearest]: [Behind, number] = [{ initial: 0, final: 0 }, -Infinity]
  for (const moment of moments) {
    const behind = behindAt(moment, readings)
    const fit = moment.there - Math.min(MOST, both(behind))
    if (fit > clearest) [found, clearest] = [behind, fit]
  }
  return found
}

/** Seconds between two vowels that are one syllable, as i and an often are in jiān. */
const TOUCHING = 0.05

function joinTouching(vowels: Syllable[]) {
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

/** For each syllable that was said, how far a single character is behind what fits better there, and how certainly its initial and its final were others. */
export function recognise(moments: Moment[], heard: Syllable[], expected: Expected) {
  const readings = soundsOf(expected, isMisheard(expected) ? MISHEARD : ACCENTS)
  const [from, to] = ANOTHER_SYLLABLE
  return joinTouching(heard).map((syllable) => {
    const parts = behindIn(momentsOf(syllable, moments), readings)
    const behind = both(parts)
    const certainty = Math.min(1, Math.max(0, (behind - from) / (to - from)))
    const missed = (part: number) => part > GUILTY * behind ? certainty : 0
    return { syllable, behind, missed: { initial: missed(parts.initial), final: missed(parts.final) } }
  })
}

/** How unlike each sound is to every other, on the scale of the ear's answers. */
const unlikenessOf = (qualities: number[][], weight: number) =>
  qualities.map(one => qualities.map(other => weight * one.reduce((sum, value, i) => sum + Math.abs(value - other[i]), 0)))

const unlikeInitials = unlikenessOf(initials.map(initial => soundOf({ initial, final: 'a' }).slice(2, 4)), 0.7)
const unlikeFinals = unlikenessOf(finals.map(final => soundOf({ final }).slice(4)), 2.7)

/** How little it takes for one of these sounds to have been said: who said what the ear heard instead said nearly the same. */
function distanceTo(sounds: number[], behind: Float64Array, unlike: number[][]) {
  return Math.min(...behind.map((value, heard) => value + Math.min(...sounds.map(sound => unlike[heard][sound]))))
}

/** Initials are short, and the ear often takes one for another. */
const INITIAL_SHARE = 0.6

/** Seconds beside the reader's vowels in which a soft last syllable may be. Further away others talk, and have some syllable of any word. */
const BESIDE = 0.5
/** The same where fewer vowels than characters were found: the last one is often soft, and said after a pause. */
const FAR_BESIDE = 1.2

/**
 * What a clear syllable between those of a word costs, as a part of its clearness: in a question such as "妈妈，这个怎么读？" many words are found
 * with others in between. With 0.5, 7 in 100 right words with talk in their middle are taken for others, and 1 with this. Who reads the first
 * character and asks for the second passes in 2 of 3 words, and with 0 in 3 of 4.
 */
const BETWEEN = 0.25

/** Men are told more clearly if they sound as if from a smaller head, and children from a larger one. The other way round more wrong words pass. */
const [SMALLER_HEAD, LARGER_HEAD] = [0.87, 1.15]
/** In semitones: men speak deeper, children higher. */
const HIGH = 12 * Math.log2(200)

/**
 * How far a word is behind what fits better, for each of its characters. Its syllables are looked for one after the other where all
 * together fit best, and what is said before and after them costs nothing. By itself too many a right one is in doubt.
 */
export function recogniseWord(spectrum: Spectrum, { syllables, pitch = 0 }: Heard, expected: Expected[]): { behind: number, missed?: Missed } {
  // 花儿 is one syllable.
  const asked = expected.filter(({ text }, i) => i === 0 || text !== '儿')
    .map(item => soundsOf(item, isMisheard(item) ? MISHEARD : ACCENTS))
    .filter(readings => readings.length)
  const beside = joinTouching(syllables).length < asked.length ? FAR_BESIDE : BESIDE
  const [from, to] = [syllables[0].from - beside, syllables.at(-1)!.to + beside].map(time => Math.max(0, Math.round(time / MOMENT)))

  function distance(size: number) {
    /** The least that so many of the syllables have cost up to here. */
    const least = [0, ...asked.map(() => Infinity)]
    for (const { there, ...behind } of listen(spectrum, size).slice(from, to)) {
      for (let count = asked.length; count > 0; count--) {
        const costs = asked[count - 1].map(sounds => distanceTo(sounds.finals, behind.finals, unlikeFinals) + INITIAL_SHARE * distanceTo(sounds.initials, behind.initials, unlikeInitials))
        const passing = count < asked.length ? BETWEEN * Math.max(0, there) : 0
        least[count] = Math.min(least[count] + passing, least[count - 1] + Math.max(0, -there) + Math.min(...costs))
      }
    }
    return least.at(-1)! / expected.length
  }

  const behind = distance(1)
  if (behind <= ANOTHER_WORD) return { behind }
  const least = Math.min(behind, distance(pitch > HIGH ? LARGER_HEAD : SMALLER_HEAD))
  return { behind: least, missed: least > ANOTHER_WORD ? { initial: 1, final: 1 } : undefined }
}

/** A moment at which a syllable is so much less likely than at the clearest one tells nothing. */
const UNCLEAR = 10

/** About what `likeness` gives to a sound that fits best, and to one that can't have been said there. */
const [BEST, WORST] = [4, -3]

/** How well each sound fits each syllable of a text. Foreign words fit neither well nor badly. */
export function likenessByEar(moments: Moment[], syllables: Syllable[], sounds: Sound[]) {
  const readings = sounds.map(sound => soundsOf(sound, ACCENTS))
  return syllables.map((syllable) => {
    const near = momentsOf(syllable, moments)
    const clearest = Math.max(...near.map(({ there }) => there))
    const telling = near.filter(({ there }) => there > clearest - UNCLEAR)
    return readings.map((reading) => {
      if (!reading.length) return 0
      const behind = Math.min(...telling.map(moment => clearest - moment.there + both(behindAt(moment, reading))))
      return Math.max(WORST, BEST - behind / 2)
    })
  })
}
