import { readFileSync } from 'node:fs'
import type { PolyphoneWordRow } from '../../src/games/arcade/polyphone/answers.ts'
import { cells } from '../content/texts.ts'

/** A character with its readings, and words in the order in which they come along, each with one syllable for a character. */
interface Entry { readings: string, words: Record<string, string> }

export interface PolyphoneLevel {
  id: number
  /** The character's own id; it is the same in every game. */
  wordId: number
  character: string
  /** Counted from 1 among the characters with as many readings. */
  number: number
  readings: string[]
  words: PolyphoneWordRow[]
}

const FIRST_ID = 100_000

const entries = Object.entries(JSON.parse(readFileSync(new URL('polyphones.json', import.meta.url), 'utf8')) as Record<string, Entry>)
  .map(([character, { readings, words }]) => ({ character, words, readings: readings.split(' ') }))

export const polyphoneLevels: PolyphoneLevel[] = entries.map(({ character, readings, words }) => {
  const wordId = character.codePointAt(0)!
  const group = entries.filter(other => other.readings.length === readings.length)
  return {
    id: FIRST_ID + wordId,
    wordId,
    character,
    number: group.findIndex(other => other.character === character) + 1,
    readings,
    words: Object.entries(words).map(line => ({ word: line[0], pinyin: cells(line).map(({ py }) => py) })),
  }
})

/** Seconds for a word, the ones added for errors and hints included, with which a level still earns three and two stars. */
const [QUICK, STEADY] = [10, 20]

/** So many words can't be sorted by luck: one error is forgiven. */
const MANY = 7

/** Quick hands that guess earn little: each error costs a star. */
export function polyphoneStars({ words }: PolyphoneLevel, seconds: number, errors: number): number {
  const pace = seconds / words.length
  const forPace = pace <= QUICK ? 3 : pace <= STEADY ? 2 : 1
  const forErrors = 3 - errors + Number(words.length >= MANY)
  return Math.max(1, Math.min(forPace, forErrors))
}
