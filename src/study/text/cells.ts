import { hanziOnly, isHanzi } from './hanzi'

/** One character with its pinyin, which is empty for marks. */
export interface PinyinCell {
  text: string
  py: string
  /** Of a character that was read and assessed. */
  color?: string
}

/** A paragraph, character by character. */
export type PinyinRow = PinyinCell[]

/** Whole paragraphs that are read in one go. */
export interface TextSection {
  section: string
  /** What of it can be assessed: its Chinese characters. */
  refText: string
  s_arr: string[]
  s_text_py: PinyinRow[]
}

const LONGEST_SECTION = 300

/** Marks that may never end a line. */
const openingPunctuation = '“‘（〔［｛〈《「『【〖〘〚([{'

/** Marks that may never begin a line. */
const closingPunctuation = '，。！？、；：）〕］｝〉》」』】〗〙〛’”％,.!?;:%)]}'

/** `pinyin` has one entry for each character of the whole text, marks included. */
export function zipPinyin(paragraphs: readonly string[], pinyin: readonly string[]): PinyinRow[] {
  let next = 0
  return paragraphs.map(paragraph => Array.from(paragraph, text => ({ text, py: pinyin[next++] || '' })))
}

/** For a title or a name, whose pinyin list has entries for the Chinese characters only. */
export function annotateLine(line: string, pinyin: readonly string[]): PinyinRow {
  let next = 0
  return Array.from(line.replace(/\s/g, ''), text => ({ text, py: isHanzi(text) ? pinyin[next++] ?? '' : '' }))
}

export const rowText = (row: readonly { text: string }[]): string => row.map(({ text }) => text).join('')

function toSection(rows: PinyinRow[]): TextSection {
  const s_arr = rows.map(rowText)
  const section = s_arr.join('')
  return { section, refText: hanziOnly(section), s_arr, s_text_py: rows }
}

/** Puts paragraphs together into groups shorter than the limit. None is ever cut, so a long one stands alone. */
export function groupByLength<Paragraph>(paragraphs: readonly Paragraph[], lengthOf: (paragraph: Paragraph) => number, limit = LONGEST_SECTION): Paragraph[][] {
  const groups: Paragraph[][] = []
  let length = Infinity
  for (const paragraph of paragraphs) {
    if (length + lengthOf(paragraph) >= limit) {
      groups.push([])
      length = 0
    }
    groups.at(-1)!.push(paragraph)
    length += lengthOf(paragraph)
  }
  return groups
}

export const groupParagraphs = (rows: readonly PinyinRow[], limit?: number): TextSection[] =>
  groupByLength(rows, row => row.length, limit).map(group => toSection(group.map(row => row.map(cell => ({ ...cell })))))

const consistsOf = (marks: string, { text }: { text: string }): boolean => !!text && Array.from(text).every(mark => marks.includes(mark))

/** What must stay on one line: a character with the marks that open before it and close behind it. */
export function bindPunctuation<Cell extends { text: string }>(cells: readonly Cell[]): Cell[][] {
  const groups: Cell[][] = []
  for (const cell of cells) {
    const last = groups.at(-1)
    const belongs = last && (consistsOf(closingPunctuation, cell) || consistsOf(openingPunctuation, last.at(-1)!))
    if (belongs) last.push(cell)
    else groups.push([cell])
  }
  return groups
}

/** The phrases of a verse, each up to its mark: a line that is too long for the page is broken between them. */
export function phrasesOf<Cell extends { text: string }>(groups: readonly Cell[][]): Cell[][][] {
  const phrases: Cell[][][] = [[]]
  groups.forEach((group, index) => {
    phrases.at(-1)!.push(group)
    const endsPhrase = group.some(cell => consistsOf('，。！？；：', cell))
    if (endsPhrase && index < groups.length - 1) phrases.push([])
  })
  return phrases
}

/** The same for a line of plain text. */
export const phrasesIn = (line: string): string[] =>
  phrasesOf(bindPunctuation(Array.from(line, text => ({ text })))).map(phrase => rowText(phrase.flat()))
