import { readdirSync } from 'node:fs'
import { readJson } from './json.ts'

/** Words and their pinyin, one syllable for each Chinese character and none for a mark. */
export type Line = [text: string, pinyin: string]
export interface Cell { text: string, py: string }

/** One file in texts/. */
export interface Text {
  /** The file's name without its ending. */
  name: string
  id: number
  title: Line
  era?: Line
  author?: Line
  kind: 'poem' | 'ci' | 'rhyme' | 'prose' | 'pinyin'
  paragraphs: Line[]
  /** What stood there before, the oldest wording first. Whoever read it then is shown that. */
  earlier: Line[][]
  /** Pinyin to practise instead of running text: the rows of each exercise. */
  exercises?: string[][]
  /** true: the whole text is recited; a list: these paragraphs, counted from 1. */
  recite?: true | number[]
  /** The pupils get it without pinyin; the readers still need to know how it sounds. */
  plain?: boolean
  video?: string
  words?: {
    write: string
    /** To be written like these, but added when pupils had practised them: what was finished before stays finished. */
    joined?: string
    know: string
    phrases: string[]
  }
}

const earlier = readJson('earlier-texts.json') as Record<string, Line[][]>

function read(file: string): Text {
  const text = readJson(`texts/${file}`) as Text
  const name = file.slice(0, -5)
  const exercises = text.exercises?.flat().map((row): Line => [row, ''])
  return { ...text, name, paragraphs: exercises ?? text.paragraphs, earlier: earlier[name] ?? [] }
}

/** Up to this id texts stand by name, as they always did. */
const LAST_BY_NAME = 500_549
const all = readdirSync(new URL('texts/', import.meta.url)).filter(file => file.endsWith('.json')).sort().map(read)

/** The texts with which the app began. What is counted in them, or compared with them, stays as it is when others are added. */
export const firstTexts = all.filter(({ id }) => id <= LAST_BY_NAME)

/** Newer ones stand behind them, in the order in which they came. */
export const texts = [...firstTexts, ...all.filter(({ id }) => id > LAST_BY_NAME).sort((one, other) => one.id - other.id)]

const byName = new Map(texts.map(text => [text.name, text]))

export function textNamed(name: string): Text {
  const text = byName.get(name)
  if (!text) throw new Error(`no text is named ${name}`)
  return text
}

export const isHanzi = (char: string) => char >= '\u4e00' && char <= '\u9fa5'

export function cells([text, pinyin]: Line): Cell[] {
  const syllables = pinyin.split(' ')
  return [...text].map(char => ({ text: char, py: isHanzi(char) ? syllables.shift() ?? '' : '' }))
}
