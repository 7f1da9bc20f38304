/*
 * Lays out a textbook as a row of sheets: cover, contents, lessons with their word sheets, then
 * further reading. The contents show page numbers, yet their own length shifts those numbers, so
 * their lines are counted first, the lessons laid out next and the contents drawn last. A finished
 * book stays in memory, and its sheets become full pictures only when someone asks for a page.
 */
import type { EbookChapter } from '../../../src/libraries/reader/answers.ts'
import { allRows, type Book, books, printedName, readsWithPinyin, type Row, type Term, textbooks, textsOf } from '../../content/books.ts'
import { poemsOfBook } from '../../content/poems.ts'
import type { Text } from '../../content/texts.ts'
import { taughtBy, type Word } from '../../content/vocabulary.ts'
import { lessonSheets } from './lessonSheets.ts'
import { coverScenery } from './scenery.ts'
import { CENTRE, HEIGHT, newSheet, type Sheet, WIDTH, words } from './sheet.ts'
import { wordSheet } from './wordSheets.ts'

export interface PrintedBook { book: Book, chapters: EbookChapter[], sheets: Sheet[] }

const SENIOR = 3
/** This one is as thick as a real textbook. */
const THICKEST = 160576
const MANY = 62
/** As many lines of the contents as are easily read on a page. */
const MOST_LINES = 23

interface Lesson { name: string, texts: Text[] }
interface Unit { name: string, lessons: Lesson[] }

function unitsOf({ chapters }: Book): Unit[] {
  const lessonOf = (row: Row): Lesson => ({ name: row.name ?? textsOf(row)[0]?.title[0] ?? '', texts: textsOf(row) })
  return chapters.map((row) => {
    // A row without children is its own only lesson. Lessons without texts drop out, and a unit
    // left with none goes too, so later steps may rely on a first lesson.
    const lessons = (row.children ?? [row]).map(lessonOf).filter(lesson => lesson.texts.length)
    return { name: row.name ?? lessons[0]?.name ?? '', lessons }
  }).filter(unit => unit.lessons.length)
}

/**
 * Includes the book itself. For grade 2, term 1, both terms of grade 1 pass, but grade 2, term 2
 * doesn't.
 */
const isUpTo = (book: Term) => ({ grade_id, term }: Term) => grade_id < book.grade_id || grade_id === book.grade_id && term <= book.term

/** What the book wants to be known by heart beside its lessons. */
function furtherReading(book: Book, own: Set<Text>): Unit {
  const earlier = book.book_id === THICKEST ? textbooks.filter(isUpTo(book)).reverse() : []
  // The book's own poems come first and the set keeps the first of equals. Lesson texts are taken
  // out before the cut, so they don't use up any of the 62 places.
  const poems = [...new Set([book, ...earlier].flatMap(({ book_id }) => poemsOfBook(book_id)))].filter(text => !own.has(text)).slice(0, MANY)
  return { name: '课外诵读', lessons: poems.map(text => ({ name: text.title[0], texts: [text] })) }
}

/** The characters that pupils can write by the end of a book. */
function learnedBy(book: Book): Map<string, Word> {
  const lessons = textbooks.filter(isUpTo(book)).flatMap(({ chapters }) => allRows(chapters)).flatMap(textsOf)
  return new Map(taughtBy([...new Set(lessons)]).write.map(word => [word.value, word]))
}

function cover(book: Book): Sheet {
  const name = printedName(book)
  // Names of up to seven characters get the full size of 68; one of ten shrinks to 52, which keeps
  // it at 520 units wide.
  return newSheet(`${coverScenery(book)}
    <rect x="200" y="130" width="600" height="390" rx="48" fill="#fff"/>
    ${words(CENTRE, 330, 170, '语文', '#007a60')}${words(CENTRE, 440, Math.min(68, 520 / name.length), name)}`)
}

interface ContentsLine { name: string, page: EbookChapter['pns'], isUnit: boolean }

/**
 * A unit without a page of its own shows that of its first lesson.
 */
const linesOf = (chapters: EbookChapter[]): ContentsLine[] => chapters.flatMap(({ catalogName, pns, children = [] }) => [
  { name: catalogName, page: pns ?? children[0]?.pns, isUnit: true },
  ...children.map(({ catalogName, pns }) => ({ name: catalogName, page: pns, isUnit: false })),
])

function contentsPage(lines: ContentsLine[], title: string): Sheet {
  // Up to 15 lines stand 70 apart. A full page of 23 closes up to about 47, which puts the last
  // line near 1283.
  const step = Math.min(70, 1080 / lines.length)
  const drawn = lines.map(({ name, page, isUnit }, index) => {
    const [x, y, size] = [isUnit ? 110 : 170, 250 + step * index, step * (isUnit ? 0.62 : 0.54)]
    const colour = isUnit ? '#007a60' : '#333'
    return `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}">${name}</text>
      <text x="890" y="${y}" font-size="${size}" fill="${colour}" text-anchor="end">${page}</text>`
  })
  return newSheet(words(CENTRE, 150, 68, title, '#007a60') + drawn.join(''))
}

function contents(chapters: EbookChapter[]): Sheet[] {
  const lines = linesOf(chapters)
  return Array.from({ length: Math.ceil(lines.length / MOST_LINES) }, (_, page) =>
    contentsPage(lines.slice(page * MOST_LINES, (page + 1) * MOST_LINES), page ? '目录（续）' : '目录'))
}

function print(book: Book): PrintedBook {
  const lessons = unitsOf(book)
  const own = new Set(lessons.flatMap(unit => unit.lessons.flatMap(lesson => lesson.texts)))
  const units = [...lessons, furtherReading(book, own)].filter(({ lessons }) => lessons.length)
  // Must agree with linesOf: a unit of several lessons takes a line for itself and one for each, a
  // single lesson just one. Units of 4, 1 and 3 lessons make 5 + 1 + 4 = 10 lines. A wrong count
  // would shift every page number after the contents.
  const lines = units.reduce((sum, { lessons }) => sum + (lessons.length > 1 ? 1 + lessons.length : 1), 0)
  // The cover and the pages of contents: 10 lines give 2, 24 lines give 3.
  const front = 1 + Math.ceil(lines / MOST_LINES)
  const learned = learnedBy(book)
  const sheets: Sheet[] = []

  const chapters = units.map(({ name, lessons }, index): EbookChapter => {
    const children = lessons.map((lesson): EbookChapter => {
      // Taken before this lesson adds its sheets. With 2 pages in front and 5 sheets laid, it
      // begins on page 8.
      const pns = front + sheets.length + 1
      for (const text of lesson.texts) {
        sheets.push(...lessonSheets(text, readsWithPinyin(book)))
        sheets.push(...[wordSheet(text, learned)].filter(sheet => sheet !== undefined))
      }
      return { catalogName: lesson.name, pns, pne: front + sheets.length }
    })
    // A lone lesson is lifted into its unit's place, with its own pages but the unit's name, and
    // so takes the single line counted above.
    if (children.length === 1) return { ...children[0]!, catalogName: name }
    // The publisher isn't strict with its lists: pages come as texts, or only with the lessons.
    return index % 2 ? { catalogName: name, children } : { catalogName: name, pns: String(children[0]!.pns), pne: String(children.at(-1)!.pne), children }
  })
  // The entry for cover and contents is added after the contents are drawn, so it isn't listed in
  // them.
  return { book, sheets: [cover(book), ...contents(chapters), ...sheets], chapters: [{ catalogName: '封面和目录', pns: 1, pne: front }, ...chapters] }
}

const printed = new Map<number, PrintedBook>()

/** A textbook as it is printed, page by page. There is none for senior pupils. */
export function printedBook(id: number): PrintedBook | undefined {
  const book = books.find(other => other.book_id === id && other.stage_id < SENIOR)
  // Printed at the first request and kept as long as the process runs. Unknown and senior ids are
  // never stored, so the lookup below gives undefined for them.
  if (book && !printed.has(id)) printed.set(id, print(book))
  return printed.get(id)
}

/** The whole picture of a page, with its number. */
export const pictureOf = (sheet: Sheet, pageNo: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}">
    <rect width="${WIDTH}" height="${HEIGHT}" fill="#fffdf6"/>${sheet.drawing}${pageNo > 1 ? words(CENTRE, HEIGHT - 42, 32, String(pageNo), '#6b7a75') : ''}
  </svg>`
