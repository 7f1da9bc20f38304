import { finals, initials } from './ear.ts'
import type { Expected } from './reference.ts'
import { type Sound, spoken } from './sounds.ts'

/** Sounds of which each passes for the other. */
const pairs = (...sounds: string[]) => sounds.map(pair => pair.split(' '))

/** Whole regions say one for the other. That's an accent and no mistake. */
const ACCENTS = pairs('n l', 'l r', 'z zh', 'c ch', 's sh', 'f h', 'in ing', 'en eng', 'an ang', 'ian iang', 'uan uang', 'un ong')

/** How the ear hears some right zhi, chi, shi and ri: like ju, xu or xue. */
const MISHEARD = [...ACCENTS, ...pairs('zh j', 'ch q', 'sh x', 'I i', 'I v', 'I ve')]
const isMisheard = ({ digits = '' }: Expected) => /^([zcs]h|r)i\d/.test(digits)

/** The initials and finals that pass in one reading of a character, by their places in the ear's answers. */
export interface Passing { initials: number[], finals: number[] }

const placesOf = (names: string[], expected: string, alike: string[][]) =>
  [expected, ...alike.filter(sounds => sounds.includes(expected)).flat()].map(sound => names.indexOf(sound))

/** As the ear calls them, y and w only stand for the vowel that follows, bo rhymes with duo, and weng with dong. Of foreign words it knows nothing. */
function passing(expected: Sound & Pick<Expected, 'others'>, alike: string[][]): Passing[] {
  return [expected, ...expected.others ?? []].flatMap(({ initial = '', final = '' }) => {
    const sound = spoken(initial, final.replace('ü', 'v'))
    const rhyme = { o: 'uo', ueng: 'ong' }[sound] ?? sound
    return finals.includes(rhyme) ? { initials: placesOf(initials, initial.replace(/[yw]/, ''), alike), finals: placesOf(finals, rhyme, alike) } : []
  })
}

/** What passes for a character that is read alone or in a word, for each of its right readings. */
export const passingAlone = (expected: Expected) => passing(expected, isMisheard(expected) ? MISHEARD : ACCENTS)

/** The same in a text. With what is misheard, too, others would fit as well as the one that was read. */
export const passingInText = (expected: Sound) => passing(expected, ACCENTS)
