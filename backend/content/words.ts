import { remembered } from '../remembered.ts'
import { cells, isHanzi, type Text } from './texts.ts'

/**
 * The id of a character or word is made of its characters, so it is the same in every lesson.
 * A single character has its code point; what four characters would need beyond a whole number is folded.
 */
export function wordId(value: string) {
  return [...value].reduce((id, char) => (id * 20903 + char.codePointAt(0)!) % 9_000_000_000, 0)
}

/** The characters of a text, title first, each with the reading that it has there. */
const readText = remembered((text: Text) => {
  const all = [text.title, ...text.paragraphs].flatMap(cells).filter(cell => isHanzi(cell.text))
  return { all, characters: all.map(cell => cell.text).join('') }
})

function lookUp(text: Text, value: string) {
  const { all, characters } = readText(text)
  const at = characters.indexOf(value)
  if (at < 0) throw new Error(`${value} does not occur in ${text.name}`)
  return all.slice(at, at + value.length)
}

/** The tables of one lesson's new words: to write, to recognise, and words of several characters. */
export function wordTables(texts: Text[]) {
  const found = texts.flatMap(text => text.words ? [{ text, words: text.words }] : [])
  const unique = <T extends { id: number }>(items: T[]) => {
    const first = new Map<number, T>()
    for (const item of items) if (!first.has(item.id)) first.set(item.id, item)
    return [...first.values()]
  }
  const characters = (of: (words: NonNullable<Text['words']>) => string) => unique(found.flatMap(({ text, words }) =>
    [...of(words)].map(value => ({ id: wordId(value), value, py: lookUp(text, value)[0].py }))))
  return {
    level_one: characters(({ write, joined = '' }) => write + joined),
    level_two: characters(({ know }) => know),
    level_three: unique(found.flatMap(({ text, words }) => words.phrases.map(value =>
      ({ id: wordId(value), value, words: lookUp(text, value).map(cell => ({ content: cell.text, pinyin: cell.py })) })))),
  }
}
