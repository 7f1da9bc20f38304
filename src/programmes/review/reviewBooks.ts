import type { Textbook } from '@/core/books/textbook'
import type { TextbookStage } from '@/core/books/answers'

export interface ReviewBook { book_id: number | string, name: string, stage_id: number }

const SENIOR = 3

/** Seniors have no such plan. */
export const reviewBooks = (stages: TextbookStage[]): ReviewBook[] => stages
  .filter(({ stage_id }) => Number(stage_id) !== SENIOR)
  .flatMap(({ stage_id, books }) => books.map(({ book_id, book, book_name }) => ({ book_id, name: book || book_name || '', stage_id: Number(stage_id) })))

interface Wishes {
  /** The book that was chosen or begun here last. */
  stored: unknown
  query: Record<string, string>
  /** The textbook of the home page. */
  current: Textbook | null
}

/** The place of the book to begin with; the pupil's own choice wins over a shared one. */
export function pickReviewBook(books: readonly ReviewBook[], { stored, query, current }: Wishes): number {
  const placeOf = (bookId: unknown) => Math.max(0, books.findIndex(({ book_id }) => String(book_id) === String(bookId)))
  if (stored) return placeOf(stored)
  if (query.bookId) return placeOf(query.bookId)
  if (query.classIndex) return books[Number.parseInt(query.classIndex, 10)] ? Number.parseInt(query.classIndex, 10) : 0
  return placeOf(current?.book_id)
}
