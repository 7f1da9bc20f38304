import { cells, isHanzi, texts } from '../content/texts.ts'
import { toneDigits } from '../content/pinyin.ts'
import { align } from './alignment.ts'
import { ENOUGH_TO_KNOW_A_VOICE } from './limits.ts'
import { likeness, normalise, normsOf } from './likeness.ts'
import { type Expected, syllable } from './reference.ts'
import { expectedSound } from './sounds.ts'
import type { Syllable } from './syllables.ts'

const SHUFFLED = 24
const PIECES = 36
/** Two texts that share so many syllables in a row are the same text, or hold the same poem. */
const SHARED_RUN = 5

type Sound = Pick<Expected, 'initial' | 'final' | 'tone'>

const keyOf = ({ initial = '', final = '', tone = 0 }: Sound) => `${initial}-${final}-${tone}`

/** As it is spoken: of two third tones in a row the first one rises. */
const spoken = (sounds: Sound[]): Sound[] =>
  sounds.map((sound, i) => sound.tone === 3 && sounds[i + 1]?.tone === 3 ? { ...sound, tone: 2 } : sound)

const otherTexts = texts.map(text => text.paragraphs.flatMap(cells).filter(({ text, py }) => isHanzi(text) && py).map(({ text, py }) => syllable(text, toneDigits(py))))
const norms = normsOf(otherTexts.flatMap(spoken).map(expectedSound))

const runsOf = (sounds: Sound[]) => {
  const keys = sounds.map(keyOf)
  return keys.slice(SHARED_RUN - 1).map((_, i) => keys.slice(i, i + SHARED_RUN).join(' '))
}

/** The same numbers every time, so that equal readings get equal answers. */
function dice() {
  let state = 1
  return (sides: number) => {
    state = state * 48271 % 2147483647
    return Math.floor(state / 2147483647 * sides)
  }
}

/** Texts of the same length that were not to be read: the same syllables in another order, and pieces of other texts. */
function decoysOf(text: Sound[]) {
  const roll = dice()
  const own = new Set(runsOf(text))
  const others = otherTexts.filter(other => other.length && !runsOf(other).some(run => own.has(run)))

  const shuffled = Array.from({ length: SHUFFLED }, () => {
    const sounds = [...text]
    for (let i = sounds.length - 1; i > 0; i--) {
      const j = roll(i + 1)
      ;[sounds[i], sounds[j]] = [sounds[j], sounds[i]]
    }
    return sounds
  })
  const pieces = Array.from({ length: PIECES }, () => {
    const sounds: Sound[] = []
    while (sounds.length < text.length) {
      const other = others[roll(others.length)]
      sounds.push(...other.slice(roll(Math.max(1, other.length - text.length + 1))))
    }
    return sounds.slice(0, text.length)
  })
  return [...shuffled, ...pieces]
}

/** How far a value stands out from the others, in standard deviations. */
function distinction(value: number, others: number[]) {
  const mean = others.reduce((sum, other) => sum + other, 0) / others.length
  return (value - mean) / Math.sqrt(others.reduce((sum, other) => sum + (other - mean) ** 2, 0) / others.length)
}

/** The reading in every way in which it may have been meant: by a grown-up or a child, with its tones or in those of another region. */
function hearings(syllables: Syllable[]) {
  const unknown = { height: NaN, slope: NaN }
  return syllables[0].articulation.flatMap((_, mouth) => [true, false].map(withTones => syllables.map(({ melody, articulation }) => {
    const { height, slope } = withTones && melody || unknown
    return [height, slope, ...articulation[mouth]]
  })))
}

const loudest = (syllables: Syllable[], count: number) =>
  [...syllables].sort((a, b) => b.level - a.level).slice(0, count).sort((a, b) => a.at - b.at)

/** Lays a reading over its text, and tells how far it stands out there from how it fits other texts. */
export function compare(text: Sound[], syllables: Syllable[]): { found: (Syllable | undefined)[], certainty?: number } {
  if (syllables.length < ENOUGH_TO_KNOW_A_VOICE) {
    const some = loudest(syllables, text.length)
    return { found: text.map((_, i) => some[i]) }
  }
  const [own, ...decoys] = [text, ...decoysOf(text)].map(sounds => spoken(sounds))
  const kinds = new Map([own, ...decoys].flat().map(sound => [keyOf(sound), sound]))
  const numbers = new Map([...kinds.keys()].map((key, i) => [key, i]))
  const numbered = (sounds: Sound[]) => sounds.map(sound => numbers.get(keyOf(sound))!)
  const expected = [...kinds.values()].map(sound => normalise(expectedSound(sound), norms))

  const comparisons = hearings(syllables).map((rows) => {
    const heardNorms = normsOf(rows)
    const fit = rows.map((row, i) => {
      const heard = normalise(row, heardNorms)
      return { level: syllables[i].level, kinds: Float32Array.from(expected, sound => likeness(heard, sound)) }
    })
    const alignment = align(fit, numbered(own))
    return { alignment, certainty: distinction(alignment.total, decoys.map(decoy => align(fit, numbered(decoy)).total)) }
  })
  const { alignment, certainty } = comparisons.reduce((best, next) => next.certainty > best.certainty ? next : best)
  return { found: alignment.trace().map(at => at === undefined ? undefined : syllables[at]), certainty }
}
