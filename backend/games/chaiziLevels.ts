import { readFileSync } from 'node:fs'
import type { HiddenCharacter } from '../../src/games/arcade/chaizi/answers.ts'

interface Content {
  /** The character with which the game is explained. */
  tutorial: string
  chapters: { id: number, name?: string, levels: string }[]
  /** What hides in each character, and which of its strokes build it, counted from 1: "12 13" are two ways. */
  hidden: Record<string, Record<string, string>>
  pinyin: Record<string, string>
}

const { tutorial, chapters, hidden, pinyin } = JSON.parse(readFileSync(new URL('chaizi.json', import.meta.url), 'utf8')) as Content

const FIRST_ID = 200_000

const puzzle = (character: string) => ({
  /** The character's own id; it is the same in every game. */
  wordId: character.codePointAt(0)!,
  character,
  answers: Object.entries(hidden[character]!).map(([char, ways]) =>
    ({ char, pinyin: pinyin[char]!, code_groups: ways.split(' ').map(way => [...way].map(Number)) }) satisfies HiddenCharacter),
})

export const chaiziTutorial = puzzle(tutorial)

export const chaiziChapters = chapters.map(({ id, name, levels }) =>
  ({ id, name, levels: [...levels].map(puzzle).map(level => ({ id: FIRST_ID + level.wordId, ...level })) }))

export const chaiziLevels = chaiziChapters.flatMap(({ levels }) => levels)

/** Every syllable that is heard when a character is found. */
export const chaiziSyllables = Object.values(pinyin)
