/*
 * Lays out the page of words that follows a lesson, as SVG markup with areas that can be tapped.
 * The words come from the lesson or, if it has none, from learned characters that the text reads
 * the same way. They go into three tables stacked downwards, and sizes are settled before anything
 * is drawn. The height of a table is worked out apart from its drawing, so the two have to agree.
 */
import { soundOf } from '../../content/sounds.ts'
import { cells, type Text } from '../../content/texts.ts'
import { taughtBy, type Word } from '../../content/vocabulary.ts'
import { inFairRows } from '../divide.ts'
import { withMascot } from './scenery.ts'
import { CENTRE, FOOT, newSheet, pinyinSize, ROOM, type Sheet, speak, words } from './sheet.ts'

const HINT = '/yw-static/mp3/read-tips-003.mp3'
/** As many characters as fit under each other. */
const MOST = 20
/** Fewer aren't worth a page. */
const FEWEST = 4
const FEW = 9
const TOP = 190

/** What a lesson teaches. In a poem without words of its own, pupils meet the characters that they have learned to write, unless it reads them otherwise. */
function wordsFor(text: Text, learned: Map<string, Word>): ReturnType<typeof taughtBy> {
  if (text.words) return taughtBy([text])
  const known = [text.title, ...text.paragraphs].flatMap(cells).flatMap(({ text: character, py }) => {
    // A character counts only if the text reads it with the first syllable it was learned with;
    // the empty list makes `flatMap` drop the others.
    const word = learned.get(character)
    return word?.syllables[0] === py ? word : []
  })
  const met = [...new Set(known)].slice(0, MOST)
  return { write: met.length < FEWEST ? [] : met, know: [], phrases: [] }
}

const square = (x: number, y: number, side: number) =>
  `<rect x="${x}" y="${y}" width="${side}" height="${side}" fill="#fff" stroke="#7fd9c4" stroke-width="3"/>
  <path d="M${x} ${y + side / 2}h${side}M${x + side / 2} ${y}v${side}" stroke="#a9e6d6" stroke-width="2" stroke-dasharray="8 8"/>`

interface Table { title: string, items: Word[], columns: number, size: number, framed?: boolean }

const rowHeight = ({ size }: Table) => size * 2.1 + 10
/**
 * The first row starts 74 below the table's top, which leaves 30 under the last one. Ten items in
 * 5 columns of size 104 take 104 + 2 × 228.4 = 560.8. An empty table takes nothing, just as
 * `drawTable` draws nothing for it.
 */
const heightOf = (table: Table) => table.items.length ? 104 + rowHeight(table) * Math.ceil(table.items.length / table.columns) : 0

function drawTable(sheet: Sheet, table: Table, top: number): void {
  const { title, items, columns, size, framed } = table
  if (!items.length) return
  sheet.drawing += words(CENTRE, top + 44, 42, title, '#007a60')
  const [pitch, height] = [ROOM / columns, rowHeight(table)]
  inFairRows(items, columns).forEach((row, line) => row.forEach(({ value, syllables }, place) => {
    // Centres a row by its own length: three items stand at -1, 0 and 1 pitch from the middle,
    // however many columns there are.
    const x = CENTRE + pitch * (place + 0.5 - row.length / 2)
    const y = top + 74 + height * line
    const side = size * 1.25
    const width = Math.max(side, size * value.length)
    sheet.drawing += words(x, y + size * 0.5, pinyinSize(size), syllables.join(' '), '#6b7a75')
    if (framed) sheet.drawing += square(x - side / 2, y + size * 0.65, side)
    sheet.drawing += words(x, y + size * 1.63, size, value)
    speak(sheet, soundOf(syllables), value, { x1: x - width / 2 - 8, x2: x + width / 2 + 8, y1: y + 4, y2: y + height - 8 })
  }))
}

/** A few characters alone are shown as large as the page allows. */
function enlarged(table: Table): Table {
  const count = table.items.length
  const rows = count > 8 ? 3 : 2
  const columns = Math.ceil(count / rows)
  // The last bound is `heightOf` solved for the size. Nine characters make 3 rows of 3: the width
  // allows 179.2 and the height about 154.9, so the height decides. Four characters stop at 190.
  return { ...table, columns, size: Math.min(190, ROOM / columns * 0.64, ((FOOT - TOP - 104) / rows - 10) / 2.1) }
}

/** The page after a lesson: characters to write in their squares, others to recognise, and words. */
export function wordSheet(text: Text, learned: Map<string, Word>): Sheet | undefined {
  const { write, know, phrases } = wordsFor(text, learned)
  if (!write.length && !know.length) return
  const sheet = newSheet()
  sheet.drawing += `<rect x="300" y="70" width="400" height="84" rx="42" fill="#fff0c7"/>${words(CENTRE, 127, 44, '点一点，听一听', '#8a5200')}`
  speak(sheet, HINT, '点一点，听一听', { x1: 300, x2: 700, y1: 70, y2: 154 })
  const tables = [
    { title: '我会写', items: write, columns: 5, size: 104, framed: true },
    { title: '我会认', items: know, columns: 6, size: 84 },
    { title: '读一读', items: phrases, columns: 3, size: 70 },
  ]
  if (!know.length && !phrases.length && write.length <= FEW) tables[0] = enlarged(tables[0]!)
  const isFull = tables.reduce((y, table) => y + heightOf(table), TOP) > FOOT
  let y = TOP
  for (const table of tables) {
    const { columns, size } = table
    // One more column makes up for smaller type: 5 columns of 104 become 6 of 83.2. The next
    // table's place must be reckoned from this changed table.
    const fitting = isFull ? { ...table, columns: columns + 1, size: size * 0.8 } : table
    drawTable(sheet, fitting, y)
    y += heightOf(fitting)
  }
  withMascot(sheet, y)
  return sheet
}
