import { findText } from './articles.ts'
import { allRows, books, textsOf } from './books.ts'
import { readJson } from './json.ts'

const shelf = readJson('reading-books.json') as Record<'must_read' | 'classical' | 'sync', number[]> & { reference: number }

const onShelf = (ids: number[]) => ids.map(id => books.find(book => book.book_id === id)!)

/** Books for reading outside school. */
export const extraBooks = { must_read: onShelf(shelf.must_read), classical: onShelf(shelf.classical) }

/** Books whose units follow those of a textbook. */
export const syncBooks = onShelf(shelf.sync)

/** The book that can be heard chapter by chapter. */
export const referenceBook = onShelf([shelf.reference])[0]

const unitTexts = new Set([...syncBooks, referenceBook].flatMap(({ chapters }) => allRows(chapters).flatMap(textsOf)).map(({ id }) => id))
/** Whether one of these books has the text, or the one that can be heard. */
export const isUnitText = (articleId: number) => unitTexts.has(findText(articleId)?.text.id ?? 0)

const extraIds = new Set([...shelf.must_read, ...shelf.classical])
export const isExtraText = (articleId: number) => extraIds.has(findText(articleId)?.book.book_id ?? 0)
