import type { ApiClient } from '../api/client'
import { DeadEnd } from '../api/errors'
import { decodeResponsePayload } from '../api/payload'
import { rememberForAway } from '../storage/remember'
import type { StorageService } from '../storage/service'
import { tryToKeep } from '../storage/tryToKeep'
import type { BookChapters } from './chapterItem'

/** A book beside the textbooks, which no class goes through and nobody prints. */
export const isCollection = (book: Pick<BookChapters, 'term'> | null): boolean => book?.term === 0

/** What the home page shows of a book, without its long list of chapters. */
export type BookSummary = Pick<BookChapters, 'book_name' | 'version_name' | 'learn_num' | 'stage_id' | 'pv_book_id'>

const HOUR = 3_600_000

export const chaptersKey = (bookId: number | string) => `book_v2:${bookId}`
export const bookSummaryKey = (bookId: number | string) => `book_summary_v1:${bookId}`

export const isBookChapters = (value: unknown): value is BookChapters =>
  typeof value === 'object' && value !== null && Array.isArray((value as BookChapters).chapter)

export function buildBookSummary({ book_name, version_name, learn_num, stage_id, pv_book_id }: BookChapters): BookSummary {
  return { book_name, version_name, learn_num, stage_id, pv_book_id }
}

/** A textbook's chapters, from the device if they are recent or no answer comes. Everybody who asks at the same time shares one request. */
export async function loadBookChapters(
  client: Pick<ApiClient, 'request'>,
  storage: Pick<StorageService, 'getCache' | 'setCache'>,
  bookId: number | string,
  lifetime = HOUR,
): Promise<BookChapters> {
  const id = Number(bookId)
  if (!Number.isInteger(id) || id <= 0) throw new DeadEnd('无效的教材id')

  return rememberForAway(storage, chaptersKey(id), lifetime, async () => {
    const { data } = await client.request('/api/product/yw/chapters/get', { book_id: id })
    const book = decodeResponsePayload(data)
    if (!isBookChapters(book)) throw new Error('教材加载失败')
    tryToKeep(storage, bookSummaryKey(id), buildBookSummary(book), lifetime)
    return book
  }, isBookChapters)
}
