/*
 * Draws the slides for one text: a title, the text itself with pinyin where the book's grade needs
 * it, cards of the characters to write, and a closing slide. The text is cut into clauses that
 * carry their pinyin and a price for ending a slide there. The division into slides weighs these
 * prices against empty lines, and each candidate is measured with the same line breaking that
 * later draws it. Both uses must stay the same, or a slide could get more lines than it was
 * planned for.
 */
import { needsPinyin, type Term } from '../../content/books.ts'
import { type Cell, cells, isHanzi, type Line, type Text } from '../../content/texts.ts'
import { wordTables } from '../../content/words.ts'
import { divide, inFairRows } from '../divide.ts'
import { breakLines, endsSentence } from '../lines.ts'
import { colors, mascot, page, square, syllable, write } from './drawing.ts'

const [WIDE, HIGH] = [960, 540]

const slide = (content: string) => page(WIDE, HIGH, `<rect x="24" y="24" width="${WIDE - 48}" height="${HIGH - 48}" rx="28" fill="#ffffff"/>${content}`, colors.pale)

interface Layout { /** Characters in a line. A mark may stand behind the last one. */ places: number, /** On a slide. */ lines: number, cell: number, height: number, size: number }

/**
 * Four lines of 104 take 416 of the 540 in height, and 13 places of 62 take 806 of the 960 in
 * width.
 */
const VERSES: Layout = { places: 13, lines: 4, cell: 62, height: 104, size: 46 }
/**
 * Five lines of 90 make 450 in height, and 17 places of 48 make 816 in width.
 */
const PROSE: Layout = { places: 17, lines: 5, cell: 48, height: 90, size: 36 }

/** What stands between two marks, with the marks behind it. */
interface Clause { cells: Cell[], isFirst: boolean, /** What it costs if a slide ends behind it. */ cost: number }

/** 他说： rather stands with what he says. A paragraph that fits on a slide isn't divided, a speech rarely, and a sentence only if there is no other way. */
const [BEFORE_SPEECH, IN_PARAGRAPH, IN_SPEECH, IN_SENTENCE] = [50, 100, 1000, 10_000]

/**
 * Expects the paragraph from its beginning up to the possible break, since an open quotation can
 * only be seen from there. Behind a finished sentence inside a paragraph the price is 100, within
 * a speech 1100, and in the middle of a sentence 10,100. At the end of a paragraph it is 0, or 50
 * if no sentence ends there.
 */
function costBehind(words: string, isParagraph: boolean): number {
  const ends = endsSentence(words)
  if (isParagraph) return ends ? 0 : BEFORE_SPEECH
  // Without any quotation marks both positions are -1, which counts as outside a speech.
  const isInSpeech = words.lastIndexOf('“') > words.lastIndexOf('”')
  return IN_PARAGRAPH + (isInSpeech ? IN_SPEECH : 0) + (ends ? 0 : IN_SENTENCE)
}

const INDENT: Cell = { text: '\u3000', py: '' }

/**
 * Cuts one line of the text behind its marks. Closing quotes and brackets stay with the clause
 * before them, while an opening quote begins the next one.
 */
function clausesOf([words, pinyin]: Line, isProse: boolean): Clause[] {
  const syllables = pinyin.split(' ')
  return (words.match(/[^，。！？；：]+[，。！？；：”’）》]*/g) ?? []).map((part, index, all) => {
    // Each clause takes as many syllables off the front as it has Han characters. The pinyin
    // therefore needs exactly one syllable for each, or all that follow shift.
    const letters = cells([part, syllables.splice(0, [...part].filter(isHanzi).length).join(' ')])
    return {
      cells: isProse && !index ? [INDENT, INDENT, ...letters] : letters,
      isFirst: !index,
      cost: costBehind(all.slice(0, index + 1).join(''), isProse && index === all.length - 1),
    }
  })
}

const textOf = (cells: Cell[]) => cells.map(({ text }) => text).join('')

/** Each paragraph begins a line. Verses are broken between their clauses only. */
function linesOf(clauses: Clause[], places: number, isProse: boolean): Cell[][] {
  const paragraphs: Cell[][][] = []
  for (const { cells, isFirst } of clauses) {
    // A slide may begin in the middle of a paragraph. Its first clause then opens a line too, but
    // has no indent.
    if (isFirst || !paragraphs.length) paragraphs.push([])
    paragraphs.at(-1)!.push(cells)
  }
  // Prose flows on from clause to clause, so the cells are joined before breaking. In verses a
  // whole clause is the unit that can't be broken.
  return paragraphs.flatMap(clauses => isProse
    ? breakLines(clauses.flat(), places, ({ text }) => text)
    : breakLines(clauses, places, textOf).map(line => line.flat()))
}

function textSlides(text: Text, isSpelled: (character: string) => boolean): string[] {
  const isProse = text.kind === 'prose'
  const { places, lines: most, cell, height, size } = isProse ? PROSE : VERSES
  const clauses = text.paragraphs.flatMap(line => clausesOf(line, isProse))
  // A division that needs too many lines is ruled out by an infinite price. Otherwise empty lines
  // count squared: a prose slide with three of five lines filled costs 4 plus the price of its
  // last clause, so leaving lines empty is cheaper than cutting a paragraph, which costs at least
  // 100.
  const slides = divide(clauses, (start, end) => {
    const white = most - linesOf(clauses.slice(start, end), places, isProse).length
    return white < 0 ? Infinity : white ** 2 + clauses[end - 1]!.cost
  })
  return slides.map((clauses) => {
    const lines = linesOf(clauses, places, isProse)
    const top = (HIGH - lines.length * height) / 2
    return lines.map((line, row) => {
      // Lines of prose share one left edge, at 72. Each verse is centred by its own length: one of
      // 8 cells is 496 wide and begins at 232.
      const left = (WIDE - (isProse ? places : line.length) * cell) / 2
      const base = top + (row + 0.8) * height
      return line.map(({ text, py }, index) => {
        const x = left + (index + 0.5) * cell
        return syllable(x, base - size * 1.13, isSpelled(text) ? py : '', cell, { size: size * 0.48, fill: colors.green }) + write(x, base, text, { size, anchor: 'middle' })
      }).join('')
    }).join('')
  })
}

const MOST_CARDS = 5
/**
 * A square of 160 and a gap of 12.
 */
const CARD = 172

function characterCards(characters: { value: string, py: string }[]): string {
  // The last card has no gap behind it, hence the 12. Five cards are 848 wide and begin at 56.
  const left = (WIDE - characters.length * CARD + 12) / 2
  return write(WIDE / 2, 110, '我会写', { size: 34, fill: colors.green, anchor: 'middle' }) + characters.map(({ value, py }, index) => {
    const x = left + index * CARD
    return write(x + 80, 204, py, { size: 32, anchor: 'middle' }) + square(x, 226, 160) + write(x + 80, 226 + 132, value, { size: 134, anchor: 'middle' })
  }).join('')
}

export function lessonSlides(text: Text, about: string, book: Term): string[] {
  const { level_one } = wordTables([text])
  return [
    slide(write(96, 236, text.title[0], { size: Math.min(84, 560 / text.title[0].length) })
      + write(98, 300, text.author ? `${text.era?.[0] ?? ''}\u3000${text.author[0]}`.trim() : '课文', { size: 30, fill: colors.soft })
      + write(98, 440, about, { size: 22, fill: colors.soft }) + mascot('reading', 620, 130, 280)),
    ...textSlides(text, needsPinyin(text, book)).map(slide),
    ...inFairRows(level_one, MOST_CARDS).map(characters => slide(characterCards(characters))),
    slide(write(96, 240, '读一读，写一写', { size: 60 }) + write(98, 300, '把课文读给家人听。', { size: 30, fill: colors.soft }) + mascot('cheering', 620, 130, 280)),
  ]
}

/** What the messaging app shows of a shared page. */
export const shareCard = page(500, 400, `${write(40, 110, '精品学习资料', { size: 46 })}${write(42, 158, '练习、课件、音频，免费下载', { size: 24, fill: colors.soft })}
  <g transform="rotate(-5 120 290)"><rect x="50" y="205" width="170" height="230" rx="10" fill="#ffffff"/>${[0, 1, 2].map(row => square(66, 224 + row * 50, 40) + square(110, 224 + row * 50, 40) + square(154, 224 + row * 50, 40)).join('')}</g>${
    mascot('reading', 260, 175, 215)}`, colors.pale)
