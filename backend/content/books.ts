import { readdirSync } from 'node:fs'
import { readJson } from './json.ts'
import { type Text, textNamed } from './texts.ts'

/** One row of a textbook's chapter list. What it opens follows from what it has. */
export interface Row {
  /** Missing where the row opens a text by the text's own id. */
  id?: number
  name?: string
  /** A group: a heading over further rows. */
  children?: Row[]
  /** A lesson. */
  text?: string
  /** Further reading that belongs to a unit. */
  texts?: string[]
  /** A unit of the sync book that has the row's id. */
  unit?: number
  desc?: string
  tag?: string
  abstract?: string
}

export interface Book {
  book_id: number
  book_name: string
  stage_id: number
  grade_id: number
  term: number
  chapters: Row[]
}

/** Which half of which year a book is for. */
export type Term = Pick<Book, 'grade_id' | 'term'>

const LAST_WITH_PINYIN = 2
/** From the third grade on pupils have no pinyin over their texts, and need none to write. */
export const readsWithPinyin = ({ grade_id }: Term) => grade_id <= LAST_WITH_PINYIN

/** Which characters have pinyin on the sheets and slides of a lesson: later only those that it teaches. */
export function needsPinyin({ words }: Text, book: Term): (character: string) => boolean {
  const taught = words && words.write + (words.joined ?? '') + words.know
  return character => readsWithPinyin(book) || !taught || taught.includes(character)
}

interface ShelfBook { book_id: number, book: string, grade_id: number, term: number }

/** The catalog of all textbooks, stage by stage. */
export const stages = readJson('stagebook.json') as { stage_id: number, stage: string, books: ShelfBook[] }[]

const shelf = new Map(stages.flatMap(stage => stage.books.map(book =>
  [book.book_id, { book_name: book.book, stage_id: stage.stage_id, grade_id: book.grade_id, term: book.term }])))

const order = [...shelf.keys()]
const place = (book: Book) => shelf.has(book.book_id) ? order.indexOf(book.book_id) : order.length

export const books = readdirSync(new URL('books/', import.meta.url))
  .map(file => readJson(`books/${file}`) as Book)
  .map((book): Book => ({ ...shelf.get(book.book_id), ...book }))
  .sort((one, other) => place(one) - place(other))

/** What is taught at school: without the collections of poems and the books for further reading. */
export const textbooks = books.filter(({ book_id }) => shelf.has(book_id))

/** The app marks new editions in its lists; on paper a book has its plain name. */
export const printedName = ({ book_name }: Book) => book_name.replace('【新】', '')

export const allRows = (rows: Row[]): Row[] => rows.flatMap(row => [row, ...allRows(row.children ?? [])])

/** The texts that a row opens. */
export const textsOf = (row: Row) => [...row.text ? [row.text] : [], ...row.texts ?? []].map(textNamed)
