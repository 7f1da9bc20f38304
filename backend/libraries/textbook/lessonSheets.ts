import { readingsOf } from '../../content/readings.ts'
import { cells, type Cell, type Line, type Text } from '../../content/texts.ts'
import { breakLines } from '../lines.ts'
import { clipAddress, headingAddress } from './clips.ts'
import { withScenery } from './scenery.ts'
import { CENTRE, FOOT, heightOf, newSheet, ROOM, row, type RowStyle, type Sheet, speak, WIDTH, words } from './sheet.ts'

/** With pinyin a paragraph of more characters would fill a page. */
const LONG = 80
const PADDING = 14
/** Where the text begins below its title. */
const bodyOf = (text: Text) => text.author ? 342 : 272

interface BodyStyle extends RowStyle { lead: number, gap: number, isProse: boolean }

function styleOf(text: Text, pinyin: boolean): BodyStyle {
  if (text.kind === 'prose') {
    return pinyin
      ? { size: 60, pitch: 90, pinyin, lead: 122, gap: 30, isProse: true }
      : { size: 60, pitch: 64.6, pinyin, lead: 98, gap: 30, isProse: true }
  }
  const longest = Math.max(...text.paragraphs.map(([line]) => [...line].length))
  const pitch = Math.max(60, Math.min(104, ROOM / longest))
  const size = Math.min(pinyin ? 70 : 74, pitch * 0.92)
  // A poem stays on one page if its lines only have to move together a little.
  const room = (FOOT - bodyOf(text)) / text.paragraphs.length
  const lead = Math.min(pinyin ? 118 : 92, Math.max(room, pinyin ? 110 : 84))
  const gap = Math.max(0, Math.min(32, room - lead))
  return { size, pitch: pinyin ? pitch : Math.min(pitch, size * 1.12), pinyin, lead, gap, isProse: false }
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

/** A text from its title on, over as many pages as it takes. Each paragraph, or line of a poem, can be heard. */
export function lessonSheets(text: Text, withPinyin: boolean): Sheet[] {
  const pinyin = withPinyin && !text.plain && text.kind !== 'pinyin' && text.paragraphs.every(([line]) => line.length <= LONG)
  const style = styleOf(text, pinyin)
  const { pitch, lead, gap, isProse } = style
  const places = Math.floor(ROOM / pitch)
  const isRead = readingsOf(text).length > 0

  let sheet = newSheet()
  const sheets = [sheet]
  drawHeading(sheet, text, pinyin)
  let y = bodyOf(text)

  text.paragraphs.forEach((line, paragraph) => {
    const rows = text.kind === 'pinyin' ? [[]] : breakLines(isProse ? indent(cells(line)) : cells(line), places, ({ text }) => text)
    const height = rows.length * lead
    if (y + height > FOOT) {
      sheets.push(sheet = newSheet())
      y = 90
    }
    const longest = text.kind === 'pinyin' ? ROOM * 0.7 / pitch : Math.max(...rows.map(cells => cells.length))
    const left = isProse ? (WIDTH - ROOM) / 2 : CENTRE - Math.min(longest, places) * pitch / 2
    rows.forEach((row_, index) => {
      const base = y + lead * (index + 1) - lead * 0.22
      if (text.kind === 'pinyin') drawExercise(sheet, line, base)
      else sheet.drawing += row(row_, left, base, style)
    })
    speak(sheet, isRead ? clipAddress(text, paragraph) : '', line[0], {
      x1: Math.max(20, left - PADDING), x2: Math.min(WIDTH - 20, left + longest * pitch + PADDING), y1: pinyin ? y - 14 : y - 4, y2: pinyin ? y + height - 8 : y + height + 4,
    })
    y += height + gap
  })

  withScenery(sheet, text, y)
  return sheets
}
