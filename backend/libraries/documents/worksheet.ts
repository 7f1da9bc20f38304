import type { Cell } from '../../content/texts.ts'
import type { Word } from '../../content/vocabulary.ts'
import { breakLines } from '../lines.ts'
import { colors, line, page, square, syllable, write } from './drawing.ts'

/** A part of a page that isn't torn apart, drawn from its own top left corner. */
export interface Block { height: number, draw: string }

const [WIDTH, HEIGHT] = [595, 842]
const MARGIN = 52
const INNER = WIDTH - 2 * MARGIN
const BOTTOM = HEIGHT - 56

interface Heading { title: string, about: string }

function firstHead({ title, about }: Heading): Block {
  const line = (x: number, label: string, length: number) => `${write(x, 92, label, { size: 13, fill: colors.soft })}<path d="M${x + 40} 94h${length}" stroke="${colors.soft}" stroke-width=".7"/>`
  return {
    height: 120,
    draw: `<rect x="0" y="0" width="${INNER}" height="62" rx="14" fill="${colors.pale}"/>${
      write(INNER / 2, 29, title, { size: 21, anchor: 'middle' })}${write(INNER / 2, 50, about, { size: 12, fill: colors.soft, anchor: 'middle' })}${
      line(0, '班级：', 110)}${line(175, '姓名：', 120)}${line(360, '日期：', 90)}`,
  }
}

/** Lays the blocks out on as many pages as they need. */
export function worksheet(heading: Heading, blocks: Block[]): string[] {
  const pages: { draw: string, y: number }[] = []
  for (const block of [firstHead(heading), ...blocks]) {
    if (!pages.length || pages.at(-1)!.y + block.height > BOTTOM) pages.push({ draw: '', y: 44 })
    const last = pages.at(-1)!
    last.draw += `<g transform="translate(${MARGIN} ${last.y})">${block.draw}</g>`
    last.y += block.height
  }
  return pages.map(({ draw }, index) => page(WIDTH, HEIGHT, `${draw}${
    write(MARGIN, HEIGHT - 28, 'Voxbell 语文', { size: 11, fill: colors.soft })}${
    write(WIDTH - MARGIN, HEIGHT - 28, `${heading.title}\u3000第 ${index + 1} 页，共 ${pages.length} 页`, { size: 11, fill: colors.soft, anchor: 'end' })}`))
}

export const section = (number: number, title: string): Block => ({
  height: 42,
  draw: `<circle cx="11" cy="19" r="11" fill="${colors.green}"/>${write(11, 24, String(number), { size: 14, fill: '#ffffff', anchor: 'middle' })}${write(30, 25, title, { size: 17 })}`,
})

const SQUARE = 46

/** A character to trace three times and to write by heart. */
export function tracing({ text, py }: Cell): Block {
  const squares = Math.floor(INNER / SQUARE)
  const letter = (index: number) => index > 3 ? '' : write((index + 0.5) * SQUARE, 21 + SQUARE * 0.83, text, { size: SQUARE * 0.84, fill: index ? colors.trace : colors.ink, anchor: 'middle' })
  return {
    height: SQUARE + 30,
    draw: write(SQUARE / 2, 14, py, { size: 13, fill: colors.green, anchor: 'middle' })
      + Array.from({ length: squares }, (_, index) => square(index * SQUARE, 21, SQUARE) + letter(index)).join(''),
  }
}

interface Item { width: number, draw: string }

/** Puts things of different width into lines. */
function inLines(items: Item[], height: number, gap: number): Block[] {
  const lines: { width: number, draw: string }[] = []
  for (const { width, draw } of items) {
    if (!lines.length || lines.at(-1)!.width + width > INNER) lines.push({ width: 0, draw: '' })
    const last = lines.at(-1)!
    last.draw += `<g transform="translate(${last.width} 0)">${draw}</g>`
    last.width += width + gap
  }
  return lines.map(({ draw }) => ({ height, draw }))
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
})), SMALL_SQUARE + 36, 23)

const LETTER = 22

/** Words with a dot under one character, and brackets for its pinyin. */
export const dotted = (words: { word: string, place: number }[]): Block[] => inLines(words.map(({ word, place }) => ({
  width: word.length * LETTER + 86,
  draw: write(0, 24, word, { size: LETTER }) + `<circle cx="${(place + 0.5) * LETTER}" cy="33" r="2" fill="${colors.ink}"/>`
    + write(word.length * LETTER + 2, 23, '（　　　　）', { size: 14, fill: colors.soft }),
})), 48, 14)

/** Room for characters that the pupil chooses, and for two words with each. */
export const families = (count: number): Block[] => inLines(Array.from({ length: count }, () => ({
  width: 226, draw: write(0, 23, '（　　）→（　　　）（　　　）', { size: 14, fill: colors.soft }),
})), 42, 14)

const CELL = 40
const INDENT: Cell = { text: '\u3000', py: '' }

/** Text with its pinyin. Verses stand in the middle. */
export const reading = (paragraph: Cell[], isVerse: boolean): Block[] =>
  breakLines(isVerse ? paragraph : [INDENT, INDENT, ...paragraph], Math.floor(INNER / CELL), ({ text }) => text).map((cells) => {
    const start = isVerse ? (INNER - cells.length * CELL) / 2 : 0
    const at = (index: number) => start + (index + 0.5) * CELL
    return {
      height: 60,
      draw: cells.map(({ text, py }, index) => syllable(at(index), 14, py, CELL, { size: 12.5, fill: colors.green }) + write(at(index), 42, text, { size: 27, anchor: 'middle' })).join(''),
    }
  })

const SIZE = 17

/** Gaps, words with their pinyin, words in a list and the source of a sentence stay whole. */
const PARTS = /(?:\p{Script=Han}{1,4} )?[^\u2000-\uFFFF]+\u3000?|\p{Script=Han}{1,8}(?:\u3000|$)|（《[^》]+》）|./gu

/** Running text. */
export const plain = (words: string): Block[] =>
  breakLines(words.match(PARTS) ?? [], Math.floor(INNER / SIZE), part => part)
    .map(parts => ({ height: SIZE * 2.1, draw: write(0, SIZE * 1.3, parts.join('').trim(), { size: SIZE }) }))

/** Lines that stay on one page. */
export const together = (blocks: Block[]): Block => ({
  height: blocks.reduce((sum, { height }) => sum + height, 0),
  draw: blocks.map(({ draw }, index) => `<g transform="translate(0 ${blocks.slice(0, index).reduce((sum, { height }) => sum + height, 0)})">${draw}</g>`).join(''),
})

export const ruled = (lines: number): Block => together(Array.from({ length: lines }, () => ({ height: 40, draw: line(0, 34, INNER, 34) })))

/** Each reading gets a tick. */
export const ticks: Block = {
  height: 60,
  draw: write(0, 38, '我读了：', { size: 16 }) + Array.from({ length: 5 }, (_, index) =>
    `<circle cx="${84 + index * 56}" cy="33" r="13" fill="none" stroke="${colors.green}" stroke-width="1.4"/>${write(84 + index * 56, 38, String(index + 1), { size: 14, fill: colors.trace, anchor: 'middle' })}`).join('') + write(INNER, 38, '家长签名：　　　　　　', { size: 14, fill: colors.soft, anchor: 'end' }),
}
