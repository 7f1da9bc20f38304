import type { Cell } from '../../content/texts.ts'
import type { Word } from '../../content/vocabulary.ts'
import { breakLines } from '../lines.ts'
import { colors, line, page, square, syllable, write } from './drawing.ts'

/** Drawn from its own top left corner. Below it stands a gap that may shrink. */
interface Row { height: number, gap: number, draw: string, isTitle?: boolean }

/** Rows that stay on one page. */
export type Block = Row[]

const [WIDTH, HEIGHT] = [595, 842]
const MARGIN = 52
const INNER = WIDTH - 2 * MARGIN
const BOTTOM = HEIGHT - 56

interface Heading {
  title: string
  about: string
  /** What the pupil fills in. */
  fields?: string[]
}

function firstHead({ title, about, fields = [] }: Heading): Block {
  const field = (label: string, place: number) => {
    const x = place * (INNER + 20) / fields.length
    return `${write(x, 92, `${label}：`, { size: 13, fill: colors.soft })}<path d="M${x + 40} 94h110" stroke="${colors.soft}" stroke-width=".7"/>`
  }
  return [{
    height: fields.length ? 100 : 68,
    gap: 16,
    draw: `<rect x="0" y="0" width="${INNER}" height="62" rx="14" fill="${colors.pale}"/>${
      write(INNER / 2, 29, title, { size: 21, anchor: 'middle' })}${write(INNER / 2, 50, about, { size: 12, fill: colors.soft, anchor: 'middle' })}${
      fields.map(field).join('')}`,
  }]
}

interface Page { draw: string, y: number, beginsWithTitle: boolean }

function put(page: Page, { draw, height, gap }: Row, closeness: number): void {
  page.draw += `<g transform="translate(${MARGIN} ${page.y.toFixed(1)})">${draw}</g>`
  page.y += height + gap * closeness
}

function addLines(page: Page): void {
  for (let lines = ruled.length; lines < MOST_LINES && page.y + RULED.height <= BOTTOM; lines++) put(page, RULED, 1)
}

function layOut(blocks: Block[], closeness: number, bottom = BOTTOM): Page[] {
  const pages: Page[] = []
  for (const block of blocks) {
    const needed = block.reduce((sum, { height, gap }) => sum + height + gap * closeness, 0) - block.at(-1)!.gap * closeness
    if (!pages.length || pages.at(-1)!.y + needed > bottom) pages.push({ draw: '', y: 44, beginsWithTitle: !!block[0]!.isTitle })
    for (const row of block) put(pages.at(-1)!, row, closeness)
  }
  if (blocks.at(-1)!.includes(RULED)) addLines(pages.at(-1)!)
  return pages
}

const CLOSER = [1, 0.8, 0.6, 0.3]
const HIGHER = [0.5, 0.6, 0.7, 0.8, 0.9, 1]

const emptiest = (pages: Page[]) => Math.min(...pages.map(({ y }) => y))

/** Lays the blocks out on as few pages as they need. Where it saves a page, they move closer; where it doesn't, they fill all pages alike, and no exercise is divided if that can be. */
export function worksheet(heading: Heading, blocks: Block[]): string[] {
  const all = [firstHead(heading), ...blocks]
  const layouts = CLOSER.map(closeness => layOut(all, closeness))
  const fewest = Math.min(...layouts.map(pages => pages.length))
  const isShort = (pages: Page[]) => pages.length === fewest
  const even = (fewest > 1 ? HIGHER.map(part => layOut(all, 1, part * BOTTOM)).filter(isShort) : []).sort((one, other) => emptiest(other) - emptiest(one))
  const pages = even.find(([, ...others]) => others.every(({ beginsWithTitle }) => beginsWithTitle)) ?? even[0] ?? layouts.find(isShort)!
  return pages.map(({ draw }, index) => page(WIDTH, HEIGHT, `${draw}${
    write(MARGIN, HEIGHT - 28, 'Voxbell 语文', { size: 11, fill: colors.soft })}${
    write(WIDTH - MARGIN, HEIGHT - 28, `${heading.title}\u3000第 ${index + 1} 页，共 ${pages.length} 页`, { size: 11, fill: colors.soft, anchor: 'end' })}`))
}

export const section = (number: number, title: string): Block => [{
  height: 32,
  gap: 10,
  isTitle: true,
  draw: `<circle cx="11" cy="19" r="11" fill="${colors.green}"/>${write(11, 24, String(number), { size: 14, fill: '#ffffff', anchor: 'middle' })}${write(30, 25, title, { size: 17 })}`,
}]

const SQUARE = 40

/** A character to trace three times and to write by heart. */
export function tracing({ text, py }: Cell): Block {
  const squares = Math.floor(INNER / SQUARE)
  const letter = (index: number) => index > 3 ? '' : write((index + 0.5) * SQUARE, 21 + SQUARE * 0.83, text, { size: SQUARE * 0.84, fill: index ? colors.trace : colors.ink, anchor: 'middle' })
  return [{
    height: SQUARE + 22,
    gap: 5,
    draw: write(SQUARE / 2, 14, py, { size: 13, fill: colors.green, anchor: 'middle' })
      + Array.from({ length: squares }, (_, index) => square(index * SQUARE, 21, SQUARE) + letter(index)).join(''),
  }]
}

interface Item { width: number, draw: string }

/** Puts things of different width into lines. */
function inLines(items: Item[], space: number, row: Omit<Row, 'draw'>): Block[] {
  const lines: { width: number, draw: string }[] = []
  for (const { width, draw } of items) {
    if (!lines.length || lines.at(-1)!.width + width > INNER) lines.push({ width: 0, draw: '' })
    const last = lines.at(-1)!
    last.draw += `<g transform="translate(${last.width} 0)">${draw}</g>`
    last.width += width + space
  }
  return lines.map(({ draw }) => [{ ...row, draw }])
}

const SMALL_SQUARE = 42

/** The pinyin of words over the squares to write them in. What pupils needn't write yet stands there already. */
export const spelling = (words: Word[], isWritten: (character: string) => boolean): Block[] => inLines(words.map(({ value, syllables }) => ({
  width: value.length * SMALL_SQUARE,
  draw: syllables.map((py, index) => {
    const [x, given] = [index * SMALL_SQUARE, isWritten(value[index]!) ? '' : value[index]!]
    return syllable(x + SMALL_SQUARE / 2, 14, py, SMALL_SQUARE, { size: 14 }) + square(x, 21, SMALL_SQUARE)
      + write(x + SMALL_SQUARE / 2, 21 + SMALL_SQUARE * 0.82, given, { size: SMALL_SQUARE * 0.8, anchor: 'middle' })
  }).join(''),
})), 17, { height: SMALL_SQUARE + 22, gap: 14 })

const LETTER = 22

/** Words with a dot under one character, and brackets for its pinyin. */
export const dotted = (words: { word: string, place: number }[]): Block[] => inLines(words.map(({ word, place }) => ({
  width: word.length * LETTER + 86,
  draw: write(0, 24, word, { size: LETTER }) + `<circle cx="${(place + 0.5) * LETTER}" cy="33" r="2" fill="${colors.ink}"/>`
    + write(word.length * LETTER + 2, 23, '（　　　　）', { size: 14, fill: colors.soft }),
})), 14, { height: 36, gap: 12 })

/** Room for characters that the pupil chooses, and for two words with each. Pinyin takes twice as much. */
export const families = (count: number, isForPinyin: boolean): Block => inLines(Array.from({ length: count }, () => ({
  width: isForPinyin ? INNER : 226,
  draw: write(0, 23, isForPinyin ? '（　　）→（　　　　　　　　）（　　　　　　　　）' : '（　　）→（　　　）（　　　）', { size: 14, fill: colors.soft }),
})), 14, { height: 28, gap: 14 }).flat()

const CELL = 40
const INDENT: Cell = { text: '\u3000', py: '' }

/** Text with its pinyin. Verses stand in the middle. */
export const reading = (paragraph: Cell[], isVerse: boolean): Block[] =>
  breakLines(isVerse ? paragraph : [INDENT, INDENT, ...paragraph], Math.floor(INNER / CELL), ({ text }) => text).map((cells) => {
    const start = isVerse ? (INNER - cells.length * CELL) / 2 : 0
    const at = (index: number) => start + (index + 0.5) * CELL
    return [{
      height: 46,
      gap: 14,
      draw: cells.map(({ text, py }, index) => syllable(at(index), 14, py, CELL, { size: 12.5, fill: colors.green }) + write(at(index), 42, text, { size: 27, anchor: 'middle' })).join(''),
    }]
  })

/** Gaps with their sound, characters to choose from, words with their pinyin, words in a list and the source of a sentence stay whole. */
const PARTS = /_+（[^）]+）|（\p{Script=Han}\u3000\p{Script=Han}）|(?:\p{Script=Han}{1,4} )?[^\u2000-\uFFFF]+\u3000?|\p{Script=Han}{1,8}(?:\u3000|$)|（《[^》]+》）|./gu

/** In characters. In running text quotation marks and Latin letters are half as wide. */
const widthOf = (text: string) => [...text].reduce((sum, char) => sum + (char < '\u2000' || /[“”‘’]/.test(char) ? 0.5 : 1), 0)

const inRows = (parts: string[], size: number): Block[] =>
  breakLines(parts, Math.floor(INNER / size), part => part, widthOf)
    .map(parts => [{ height: size * 1.5, gap: size * 0.6, draw: write(0, size * 1.3, parts.join('').trim(), { size }) }])

const SIZE = 17

/** Running text. */
export const plain = (words: string, size = SIZE): Block[] => inRows(words.match(PARTS) ?? [], size)

/** No line ends within a verse. */
export const verses = (words: string): Block[] => inRows(words.match(/（\d+）|[^，。！？：]+[，。！？：]/g) ?? [], SIZE)

const RULED: Row = { height: 35, gap: 5, draw: line(0, 34, INNER, 34) }
const MOST_LINES = 6

/** Lines to write on, which end a sheet. There are more if the last page has room. */
export const ruled: Block = [RULED, RULED, RULED]

/** Lines for one sentence. Being copies, they get no further ones on a page with room: these would ask for more. */
export const ruledOnce: Block = [{ ...RULED }, { ...RULED }]

/** Each reading gets a tick. */
export const ticks: Block = [{
  height: 52,
  gap: 8,
  draw: write(0, 38, '我读了：', { size: 16 }) + Array.from({ length: 5 }, (_, index) =>
    `<circle cx="${84 + index * 56}" cy="33" r="13" fill="none" stroke="${colors.green}" stroke-width="1.4"/>${write(84 + index * 56, 38, String(index + 1), { size: 14, fill: colors.trace, anchor: 'middle' })}`).join('') + write(INNER, 38, '家长签名：　　　　　　', { size: 14, fill: colors.soft, anchor: 'end' }),
}]
