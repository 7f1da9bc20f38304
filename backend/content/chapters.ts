import type { BookChapters, ChapterItem } from '../../src/core/learning/chapterItem.ts'
import type { Whole } from '../family.ts'
import { lessonKind } from './articles.ts'
import { allRows, books, textbooks, textsOf, type Row } from './books.ts'

/** A row as the chapter lists take it. Rows that the listening page can't play are disabled; the list opens some of them all the same. */
function entry(row: Row): ChapterItem {
  const shown = { name: row.name, desc: row.desc, tag: row.tag, abstract: row.abstract } satisfies Partial<ChapterItem>
  if (row.children) return { ...shown, id: row.id!, children: row.children.map(entry) }
  if (row.texts) return { ...shown, id: row.id!, catalog: 'unit', state: 'disable' }
  if (row.unit !== undefined) return { ...shown, id: row.id!, catalog: 'sync_unit', unit_index: row.unit, state: 'disable' }
  if (!row.text) return { ...shown, id: row.id!, state: 'disable' }
  const [text] = textsOf(row)
  return { ...shown, id: row.id ?? text.id, aid: text.id, name: row.name ?? text.title[0], title: text.title[0], state: 'enable', has: lessonKind(text) }
}

/** A textbook's chapters, with the book's own record. */
export function bookChapters(id: number): Whole<Omit<BookChapters, 'learn_num'>> | undefined {
  const book = books.find(other => other.book_id === id)
  if (!book) return
  const { chapters, ...record } = book
  return {
    ...record,
    // Other books know for which term they are good, but nobody goes through them at school.
    term: textbooks.includes(book) ? book.term : 0,
    version_name: '通用版',
    pv_book_id: id,
    audio_num: allRows(chapters).filter(row => row.text).length,
    chapter: chapters.map(entry),
  }
}

/** The ids of all articles that a book's stars belong to. */
export const articlesOf = (id: number) => allRows(books.find(book => book.book_id === id)?.chapters ?? []).flatMap(textsOf).map(text => text.id)
