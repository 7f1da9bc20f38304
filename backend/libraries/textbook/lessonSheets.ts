import { illustrationOf } from '../../content/illustrations/index.ts'
import { isRead } from '../../content/readings.ts'
import { cells, type Cell, type Line, type Text } from '../../content/texts.ts'
import { divide } from '../divide.ts'
import { breakLines, endsSentence } from '../lines.ts'
import { clipAddress, headingAddress } from './clips.ts'
import { LOWEST_PICTURE, sceneryBelow, withScenery } from './scenery.ts'
import { CENTRE, FOOT, heightOf, newSheet, ROOM, row, type RowStyle, type Sheet, speak, WIDTH, words } from './sheet.ts'

/** With pinyin a paragraph of more characters would fill a page. */
const LONG = 80
const PADDING = 14
/** From one line of a poem to the next. */
const WIDEST = 150
/** Where a page begins that has no title. */
const TOP = 90
/** Where the text begins below its title. */
const bodyOf = (text: Text) => text.author ? 342 : 272

/** `abreast`: how many lines of a poem stand side by side. */
interface BodyStyle extends RowStyle { lead: number, gap: number, abreast: number, isProse: boolean }

function styleOf(text: Text, pinyin: boolean): BodyStyle {
  if (text.kind === 'prose') {
    return pinyin
      ? { size: 60, pitch: 90, pinyin, lead: 122, gap: 30, abreast: 1, isProse: true }
      : { size: 60, pitch: 64.6, pinyin, lead: 98, gap: 30, abreast: 1, isProse: true }
  }
  const longest = Math.max(...text.paragraphs.map(([line]) => [...line].length))
  const abreast = text.paragraphs.length >= 8 && longest <= 6 ? 2 : 1
  const pitch = Math.max(60, Math.min(104, ROOM / longest / abreast))
  // A poem stays on one page, and leaves room for its picture, if its lines only have to move together a little.
  const least = pinyin ? 100 : 84
  const rows = Math.ceil(text.paragraphs.length / abreast)
  const spare = illustrationOf(text) ? LOWEST_PICTURE : 0
  const room = Math.floor((FOOT - bodyOf(text) - spare) / rows)
  const step = spare && room < least ? WIDEST : Math.max(room, least)
  const size = Math.min(pinyin ? Math.min(70, step * 0.58) : 74, pitch * 0.92)
  const lead = Math.min(pinyin ? 118 : 92, step)
  const gap = Math.max(0, Math.min(WIDEST - lead, step - lead))
  return { size, pitch: pinyin ? pitch : Math.min(pitch, size * 1.12), pinyin, lead, gap, abreast, isProse: false }
}

const indent = (line: Cell[]): Cell[] => [{ text: '　', py: '' }, { text: '　', py: '' }, ...line]

function drawHeading(sheet: Sheet, text: Text, pinyin: boolean): void {
  const title = cells(text.title)
  const pitch = Math.min(pinyin ? 110 : 88, ROOM / title.length)
  const style = { size: Math.min(72, pitch * 0.9), pitch, pinyin, colour: '#007a60' }
  const author = [text.era && `〔${text.era[0]}〕`, text.author?.[0]].filter(Boolean).join(' ')
  const [top, base] = [190 - heightOf(style), 190]
  sheet.drawing += row(title, CENTRE - title.length * pitch / 2, base, style)
  if (author) sheet.drawing += words(CENTRE, base + 74, 40, author, '#6b7a75')
  const [half, bottom] = [Math.max(title.length * pitch, author.length * 40) / 2 + 20, base + (author ? 92 : 20)]
  speak(sheet, headingAddress(text), text.title[0], { x1: CENTRE - half, x2: CENTRE + half, y1: top - PADDING, y2: bottom })
}

/** Rows of letters that are practised have no places of their own. */
const drawExercise = (sheet: Sheet, [line]: Line, y: number) => {
  sheet.drawing += words(CENTRE, y, 60, line)
}

/** A paragraph, or lines of a poem that stand side by side. */
interface Band { /** How many paragraphs stand before it. */ first: number, /** The rows of each. */ paragraphs: Cell[][][], height: number }

function bandsOf(text: Text, { lead, pitch, abreast, isProse }: BodyStyle): Band[] {
  const rowsOf = (line: Line) => text.kind === 'pinyin' ? [[]] : breakLines(isProse ? indent(cells(line)) : cells(line), Math.floor(ROOM / pitch), ({ text }) => text)
  return Array.from({ length: Math.ceil(text.paragraphs.length / abreast) }, (_, band) => {
    const first = band * abreast
    const paragraphs = text.paragraphs.slice(first, first + abreast).map(rowsOf)
    return { first, paragraphs, height: lead * Math.max(...paragraphs.map(rows => rows.length)) }
  })
}

const endOf = ({ first, paragraphs }: Band) => first + paragraphs.length

/** All pages are filled alike. None ends within a sentence, and no story lacks a picture, if that can be. */
const pagesOf = (text: Text, { gap, isProse }: BodyStyle, bands: Band[]): Band[][] => divide(bands, (start, end) => {
  const page = bands.slice(start, end)
  const bottom = page.reduce((y, { height }) => y + height + gap, start ? TOP : bodyOf(text))
  if (bottom - gap > FOOT) return Infinity
  const last = endOf(page.at(-1)!)
  const picture = sceneryBelow(text, last, bottom)
  const illustrated = isProse ? page.filter(band => illustrationOf(text, endOf(band))).length : 0
  const missing = Math.max(0, illustrated - Number(picture > 0))
  return ((FOOT - bottom - picture) / FOOT) ** 2 + missing + Number(!endsSentence(text.paragraphs[last - 1]![0]))
})

/** A text from its title on, over as many pages as it takes. Each paragraph, or line of a poem, can be heard. */
export function lessonSheets(text: Text, withPinyin: boolean): Sheet[] {
  const pinyin = withPinyin && !text.plain && text.kind !== 'pinyin' && text.paragraphs.every(([line]) => line.length <= LONG)
  const style = styleOf(text, pinyin)
  const { pitch, lead, gap, abreast, isProse } = style
  const isHeard = isRead(text)

  function drawParagraph(sheet: Sheet, paragraph: number, rows: Cell[][], column: number, y: number): void {
    const line = text.paragraphs[paragraph]!
    const longest = text.kind === 'pinyin' ? ROOM * 0.7 / pitch : Math.max(...rows.map(cells => cells.length))
    const left = isProse || abreast > 1 ? (WIDTH - ROOM) / 2 + column * ROOM / abreast : CENTRE - Math.min(longest, Math.floor(ROOM / pitch)) * pitch / 2
    rows.forEach((row_, index) => {
      const base = y + lead * (index + 1) - lead * 0.22
      if (text.kind === 'pinyin') drawExercise(sheet, line, base)
      else sheet.drawing += row(row_, left, base, style)
    })
    const bottom = y + rows.length * lead
    speak(sheet, isHeard ? clipAddress(text, paragraph) : '', line[0], {
      x1: Math.max(20, left - PADDING), x2: Math.min(WIDTH - 20, left + longest * pitch + PADDING), y1: pinyin ? y - 14 : y - 4, y2: pinyin ? bottom - 8 : bottom + 4,
    })
  }

  return pagesOf(text, style, bandsOf(text, style)).map((bands, page) => {
    const sheet = newSheet()
    if (!page) drawHeading(sheet, text, pinyin)
    let y = page ? TOP : bodyOf(text)
    for (const { first, paragraphs, height } of bands) {
      paragraphs.forEach((rows, column) => drawParagraph(sheet, first + column, rows, column, y))
      y += height + gap
    }
    withScenery(sheet, text, y, endOf(bands.at(-1)!))
    return sheet
  })
}
