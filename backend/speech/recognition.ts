import { finals, initials, type Moment } from './ear.ts'
import { ANOTHER_SYLLABLE } from './limits.ts'
import type { Missed } from './parts.ts'
import type { Expected } from './reference.ts'
import { spoken } from './sounds.ts'

/** Whole regions say one for the other. That's an accent and no mistake. */
const ACCENTS = ['n l', 'l r', 'z zh', 'c ch', 's sh', 'f h', 'in ing', 'en eng', 'an ang', 'ian iang', 'uan uang', 'un ong'].map(sounds => sounds.split(' '))

/** How far the expected initial and final are behind those that fit best, as logarithms. */
interface Behind { initial: number, final: number }

const both = ({ initial, final }: Behind) => initial + final

/** Where the ear has a sound and what passes for it. */
const placesOf = (names: string[], expected: string) =>
  [expected, ...ACCENTS.filter(sounds => sounds.includes(expected)).flat()].map(sound => names.indexOf(sound))

/** The sounds of each right reading, as the ear calls them: y and w only stand for the vowel that follows, bo rhymes with duo, and weng with dong. Of foreign words it knows nothing. */
function soundsOf(expected: Expected) {
  return [expected, ...expected.others ?? []].flatMap(({ initial = '', final = '' }) => {
    const sound = spoken(initial, final.replace('ü', 'v'))
    const rhyme = { o: 'uo', ueng: 'ong' }[sound] ?? sound
    return finals.includes(rhyme) ? { initials: placesOf(initials, initial.replace(/[yw]/, '')), finals: placesOf(finals, rhyme) } : []
  })
}

const least = (behind: Float64Array, sounds: number[]) => sounds.reduce((least, sound) => Math.min(least, behind[sound]), Infinity)

function behindAt(heard: Moment, readings: ReturnType<typeof soundsOf>): Behind {
  const [first = { initial: 0, final: 0 }, ...others] = readings.map(sounds => ({ initial: least(heard.initials, sounds.initials), final: least(heard.finals, sounds.finals) }))
  return others.reduce((best, next) => both(next) < both(best) ? next : best, first)
}

interface Way { fit: number, behind?: Behind, before?: Way }

/** The best way through a recording that has a moment for each syllable. What is said there counts up to `most`: with more, a wrong syllable would find a place in the silence. */
function behindAlong(moments: Moment[], text: Expected[], most: number): Behind[] {
  const keys = text.map(({ text, digits }) => `${text} ${digits}`)
  const kinds = new Map(text.map((expected, i) => [keys[i], soundsOf(expected)]))
  const ways: Way[] = [{ fit: 0 }, ...text.map(() => ({ fit: -Infinity }))]
  for (const moment of moments) {
    const here = new Map([...kinds].map(([key, readings]) => [key, behindAt(moment, readings)]))
    for (let said = text.length; said > 0; said--) {
      const before = ways[said - 1]
      const behind = here.get(keys[said - 1])!
      const fit = before.fit + moment.there - Math.min(most, both(behind))
      if (fit > ways[said].fit) ways[said] = { fit, behind, before }
    }
  }
  const found: Behind[] = []
  for (let way = ways.at(-1)!; way.before; way = way.before) found.unshift(way.behind!)
  return found
}

/** What an initial or a final has of the whole distance when it was another one, too. */
const GUILTY = 0.3

/** How far a syllable that was said by itself is behind the one that fits best, and how certainly its initial and its final were others. */
export function recognise(moments: Moment[], expected: Expected): { behind: number, missed: Missed } {
  const [parts = { initial: 0, final: 0 }] = behindAlong(moments, [expected], 3)
  const behind = both(parts)
  const [from, to] = ANOTHER_SYLLABLE
  const certainty = Math.min(1, Math.max(0, (behind - from) / (to - from)))
  const missed = (part: number) => part > GUILTY * behind ? certainty : 0
  return { behind, missed: { initial: missed(parts.initial), final: missed(parts.final) } }
}

/** How far four in five syllables of a text are behind at most. On average, a text with many wrong ones looks like a stranger's right reading. */
export function behindInText(moments: Moment[], text: Expected[]) {
  // Its neighbours hold a wrong syllable in its place, so what is said can count more. Foreign words may have been anything.
  const behind = behindAlong(moments, text, 6).map((parts, i) => text[i].final ? both(parts) : Infinity).sort((a, b) => a - b)
  return behind[Math.floor(0.8 * behind.length)]
}
