import { finals, initials, MOMENT, type Moment } from './ear.ts'
import { ANOTHER_SYLLABLE } from './limits.ts'
import type { Expected } from './reference.ts'
import { type Sound, spoken } from './sounds.ts'
import type { Syllable } from './syllables.ts'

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
