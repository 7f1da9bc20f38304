import type { Cell } from '../../content/texts.ts'
import { colors, line, page, square, write } from './drawing.ts'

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

/** The pinyin of words over the squares to write them in. */
export const spelling = (words: Cell[][]): Block[] => inLines(words.map(cells => ({
  width: cells.length * SMALL_SQUARE,
  draw: cells.map(({ py }, index) => write((index + 0.5) * SMALL_SQUARE, 14, py, { size: 14, anchor: 'middle' }) + square(index * SMALL_SQUARE, 21, SMALL_SQUARE)).join(''),
})), SMALL_SQUARE + 36, 23)

/** Characters with brackets in which something belongs to each. */
export const brackets = (characters: Cell[], count: number): Block[] => inLines(characters.map(({ text }) => ({
  width: 24 + count * 84, draw: write(0, 24, text, { size: 22 }) + write(26, 23, '（　　　　）'.repeat(count), { size: 14, fill: colors.soft }),
})), 42, 14)

const MARKS = '，。！？；：、”’》）…—'

const isWide = (char: string) => char >= '\u2000'

/** In characters; Latin letters are half as wide. */
const widthOf = (text: string) => [...text].reduce((sum, char) => sum + (isWide(char) ? 1 : 0.5), 0)

/** Breaks lines where they have this width. No line begins with a mark. */
function broken<T>(parts: T[], widest: number, textOf: (part: T) => string): T[][] {
  const lines: { width: number, parts: T[] }[] = []
  for (const part of parts) {
    const width = widthOf(textOf(part)) || 1
    if (!lines.length || (lines.at(-1)!.width + width > widest && !MARKS.includes(textOf(part)))) lines.push({ width: 0, parts: [] })
    lines.at(-1)!.width += width
    lines.at(-1)!.parts.push(part)
  }
  return lines.map(({ parts }) => parts)
}

const CELL = 33

/** Text with its pinyin. Verses stand in the middle. */
export const reading = (paragraph: Cell[], isVerse: boolean): Block[] =>
  broken(isVerse ? paragraph : [{ text: '', py: '' }, { text: '', py: '' }, ...paragraph], 14, ({ text }) => text).map((cells) => {
    const start = isVerse ? (INNER - cells.length * CELL) / 2 : 0
    const at = (index: number) => start + (index + 0.5) * CELL
    return {
      height: 56,
      draw: cells.map(({ text, py }, index) => write(at(index), 14, py, { size: 11.5, fill: colors.green, anchor: 'middle' }) + write(at(index), 40, text, { size: 24, anchor: 'middle' })).join(''),
    }
  })

const SIZE = 17

/** Running text. Syllables and gaps stay whole. */
export const plain = (words: string): Block[] =>
  broken(words.match(/[^\u2000-\uFFFF]+|./gu) ?? [], Math.floor(INNER / SIZE), part => part)
    .map(parts => ({ height: SIZE * 2.1, draw: write(0, SIZE * 1.3, parts.join('').trim(), { size: SIZE }) }))

export const ruled = (lines: number): Block[] => Array.from({ length: lines }, () => ({ height: 40, draw: line(0, 34, INNER, 34) }))

/** Each reading gets a tick. */
export const ticks: Block = {
  height: 60,
  draw: write(0, 38, '我读了：', { size: 16 }) + Array.from({ length: 5 }, (_, index) =>
    `<circle cx="${84 + index * 56}" cy="33" r="13" fill="none" stroke="${colors.green}" stroke-width="1.4"/>${write(84 + index * 56, 38, String(index + 1), { size: 14, fill: colors.trace, anchor: 'middle' })}`).join('') + write(INNER, 38, '家长签名：　　　　　　', { size: 14, fill: colors.soft, anchor: 'end' }),
}
