import type { WordCatalog } from '../../src/literacy/chapters/answers.ts'
import type { Whole } from '../family.ts'
import { wordLesson } from './articles.ts'
import { allRows, books, type Row, textsOf } from './books.ts'
import { earlierFirst } from './earlierBooks.ts'
import { phrasesFor } from './vocabulary.ts'

/** A lesson with new words as the word chapters show it. */
function entry(row: Row): Whole<WordCatalog> & { id: number, article_id: number } {
  const [text] = textsOf(row)
  const { id, title, tables } = wordLesson(text.id)!
  return {
    id,
    name: title,
    article_id: text.id,
    words: [...tables.level_one, ...tables.level_two].map(({ value }) => value),
    phrases: phrasesFor(tables).map(({ value }) => value),
  }
}

const lessonsIn = (rows: Row[]) => allRows(rows).filter(row => row.text && textsOf(row)[0].words).map(entry)

/** The units of a textbook with the new words of each lesson. Lessons outside all units come last, in a unit of their own. */
export function wordChapters(bookId: number) {
  const book = books.find(other => other.book_id === bookId)
  if (!book) return
  const units = book.chapters.filter(row => row.children).map(({ id, name, children }) => ({ id: id!, name: name!, children: lessonsIn(children!) }))
  const others = { id: bookId, name: '更多课文', children: lessonsIn(book.chapters.filter(row => !row.children)) }
  return [...units, others].filter(unit => unit.children.length)
}

const lessons = new Set(books.flatMap(book => allRows(book.chapters)).filter(row => row.text).flatMap(textsOf))

/** The lessons of all books that teach new words, each once. A word that was practised belongs to the first one that has it, and stays there. */
export const lessonsWithWords = earlierFirst([...lessons]).filter(text => text.words).map(text => wordLesson(text.id)!)
