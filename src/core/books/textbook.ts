import { urlBases } from '../config/settings'

/** A textbook as the pupil chose it. Stored copies may lack everything but the id. */
export interface Textbook {
  book_id: number | string
  book_name?: string
  /** 1 primary school, 2 junior middle school, 3 senior middle school. */
  stage_id?: number
  stage?: string
  term?: number
  grade_id?: number
  /** The grade's id at the sibling content service. */
  pvw_grade_id?: number
  cover?: string
  book_img?: string
}

/** Ids arrive as numbers here and as digits there. */
export const sameId = (one: unknown, other: unknown): boolean => Number(one) === Number(other)

export function isPositiveId(value: unknown): value is number | string {
  const number = typeof value === 'string' && /^\d+$/.test(value.trim()) ? Number(value) : value
  return Number.isSafeInteger(number) && (number as number) > 0
}

export const bookCoverUrl = (bookId: number | string): string => `${urlBases.cos}/yw-static/images/book-images/${bookId}.png`

export const textbookCover = (book: Pick<Textbook, 'book_id' | 'cover'>): string => book.cover || bookCoverUrl(book.book_id)
