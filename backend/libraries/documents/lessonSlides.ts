import { type Cell, cells, isHanzi, type Line, type Text } from '../../content/texts.ts'
import { wordTables } from '../../content/words.ts'
import { breakLines } from '../lines.ts'
import { colors, mascot, page, square, syllable, write } from './drawing.ts'

const [WIDE, HIGH] = [960, 540]

const slide = (content: string) => page(WIDE, HIGH, `<rect x="24" y="24" width="${WIDE - 48}" height="${HIGH - 48}" rx="28" fill="#ffffff"/>${content}`, colors.pale)

interface Layout { /** Characters in a line. A mark may stand behind the last one. */ places: number, /** On a slide. */ lines: number, cell: number, height: number, size: number }

const VERSES: Layout = { places: 13, lines: 4, cell: 62, height: 104, size: 46 }
const PROSE: Layout = { places: 17, lines: 5, cell: 48, height: 90, size: 36 }

/** The parts of a verse between its marks, each with the mark behind it. */
function clauses([words, pinyin]: Line): Cell[][] {
  const syllables = pinyin.split(' ')
  return (words.match(/[^，。！？；：]+[，。！？；：”]*/g) ?? [])
    .map(part => cells([part, syllables.splice(0, [...part].filter(isHanzi).length).join(' ')]))
}

const INDENT: Cell = { text: '\u3000', py: '' }

function linesOf(text: Text, { places }: Layout): Cell[][] {
  if (text.kind === 'prose') return text.paragraphs.flatMap(line => breakLines([INDENT, INDENT, ...cells(line)], places, ({ text }) => text))
  return text.paragraphs.flatMap(line => breakLines(clauses(line), places, clause => clause.map(({ text }) => text).join(''))).map(line => line.flat())
}

function drawLines(lines: Cell[][], { places, lines: most, cell, height, size }: Layout, isProse: boolean): string {
  const top = (HIGH - (isProse ? most : lines.length) * height) / 2
  return lines.map((line, row) => {
    const left = (WIDE - (isProse ? places : line.length) * cell) / 2
    const base = top + (row + 0.8) * height
    return line.map(({ text, py }, index) => {
      const x = left + (index + 0.5) * cell
      return syllable(x, base - size * 1.13, py, cell, { size: size * 0.48, fill: colors.green }) + write(x, base, text, { size, anchor: 'middle' })
    }).join('')
  }).join('')
}

const inGroups = <T>(items: T[], size: number) => Array.from({ length: Math.ceil(items.length / size) }, (_, index) => items.slice(index * size, (index + 1) * size))

const MOST_CARDS = 5
const CARD = 172

/** None is left alone on the last slide. */
const fairGroups = <T>(items: T[]) => inGroups(items, Math.ceil(items.length / Math.ceil(items.length / MOST_CARDS)))

function characterCards(characters: { value: string, py: string }[]): string {
  const left = (WIDE - characters.length * CARD + 12) / 2
  return write(WIDE / 2, 110, '我会写', { size: 34, fill: colors.green, anchor: 'middle' }) + characters.map(({ value, py }, index) => {
    const x = left + index * CARD
    return write(x + 80, 204, py, { size: 32, anchor: 'middle' }) + square(x, 226, 160) + write(x + 80, 226 + 132, value, { size: 134, anchor: 'middle' })
  }).join('')
}

export function lessonSlides(text: Text, about: string): string[] {
  const isProse = text.kind === 'prose'
  const layout = isProse ? PROSE : VERSES
  return [
    slide(write(96, 236, text.title[0], { size: Math.min(84, 560 / text.title[0].length) })
      + write(98, 300, text.author ? `${text.era?.[0] ?? ''}\u3000${text.author[0]}`.trim() : '课文', { size: 30, fill: colors.soft })
      + write(98, 440, about, { size: 22, fill: colors.soft }) + mascot('reading', 620, 130, 280)),
    ...inGroups(linesOf(text, layout), layout.lines).map(lines => slide(drawLines(lines, layout, isProse))),
    ...fairGroups(wordTables([text]).level_one).map(characters => slide(characterCards(characters))),
    slide(write(96, 240, '读一读，写一写', { size: 60 }) + write(98, 300, '把课文读给家人听。', { size: 30, fill: colors.soft }) + mascot('cheering', 620, 130, 280)),
  ]
}

/** What the messaging app shows of a shared page. */
export const shareCard = page(500, 400, `${write(40, 110, '精品学习资料', { size: 46 })}${write(42, 158, '练习、课件、音频，免费下载', { size: 24, fill: colors.soft })}
  <g transform="rotate(-5 120 290)"><rect x="50" y="205" width="170" height="230" rx="10" fill="#ffffff"/>${[0, 1, 2].map(row => square(66, 224 + row * 50, 40) + square(110, 224 + row * 50, 40) + square(154, 224 + row * 50, 40)).join('')}</g>${
    mascot('reading', 260, 175, 215)}`, colors.pale)
