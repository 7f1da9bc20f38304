import { hanziOnly } from '../../src/study/text/hanzi.ts'
import { remembered } from '../remembered.ts'
import { article, findText, wording } from './articles.ts'
import { materialRead } from './materials.ts'
import { withoutTone } from './pinyin.ts'
import { type Cell, cells, type Line } from './texts.ts'

/** What is read aloud under the id of an article or chapter, in a textbook or elsewhere. What was read before also has a title. */
function find(id: number, titleThen?: string) {
  const found = findText(id)
  return materialRead(id, titleThen) ?? (found && { text: found.text, article: article(found.text, found.book) })
}

/** How each character is read there, without its tone. */
function soundsIn(read: Cell[]): Map<string, string[]> {
  const sounds = new Map<string, string[]>()
  for (const { text, py } of read) if (py) sounds.set(text, [...sounds.get(text) ?? [], withoutTone(py)])
  return sounds
}

/** The title of a text, and all that stands or ever stood there to be read: a reading may arrive after the text was mended. */
export const readable = remembered((id: number, titleThen?: string) => {
  const found = find(id, titleThen)
  if (!found) return
  const lines = [found.text.paragraphs, ...found.text.earlier].flat()
  return { title: found.article.title, words: lines.map(([words]) => words).join('\n'), sounds: soundsIn(lines.flatMap(cells)) }
}, (...named) => named.join(' '))

/** The text in the words that somebody read, all of it or these paragraphs: it may have been mended since. */
export function asRead(id: number, titleThen: string, words: { Word?: unknown }[], chosen: number[] = []) {
  const found = find(id, titleThen)
  if (!found) return
  const { text, article } = found
  const read = hanziOnly(words.map(({ Word }) => Word).join(''))
  const wordingThat = (fits: (asked: string) => boolean) => [text.paragraphs, ...text.earlier]
    .find(lines => fits(hanziOnly(lines.filter((_, index) => !chosen.length || chosen.includes(index + 1)).map(([line]) => line).join(''))))
  // Whole ones first: a text may have grown at its end.
  const lines: Line[] = wordingThat(asked => asked === read) ?? wordingThat(asked => asked.includes(read)) ?? text.paragraphs
  return { ...article, ...wording(text, lines) }
}
