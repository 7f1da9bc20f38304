import type { ApiClient } from '../api/client'
import { DeadEnd } from '../api/errors'
import { decodeResponsePayload } from '../api/payload'
import { createSharedLoads } from '../api/sharedLoads'
import type { StorageService } from '../storage/service'
import { tryToKeep } from '../storage/tryToKeep'

export interface BookChapters {
  chapter: unknown[]
  book_id?: number
  book_name?: string
  stage_id?: number
  grade_id?: number
  /** 0 for a collection of poems. */
  term?: number
  /** How many texts can be listened to. */
  audio_num?: number
  version_name?: string
  learn_num?: number
  pv_book_id?: number
  [field: string]: unknown
}

/** Poems beside the textbooks, which no class goes through and nobody prints. */
export const isCollection = (book: Pick<BookChapters, 'term'> | null): boolean => book?.term === 0

/** What the home page shows of a book, without its long list of chapters. */
export type BookSummary = Pick<BookChapters, 'book_name' | 'version_name' | 'learn_num' | 'stage_id' | 'pv_book_id'>

type Client = Pick<ApiClient, 'request'>
type Cache = Pick<StorageService, 'getCache' | 'setCache' | 'remove'>

const HOUR = 3_600_000

export const chaptersKey = (bookId: number | string) => `book_v2:${bookId}`
export const bookSummaryKey = (bookId: number | string) => `book_summary_v1:${bookId}`

// Weak, so that a client or a storage that is gone takes its loads along.
const loads = new WeakMap<Client, WeakMap<Cache, ReturnType<typeof createSharedLoads>>>()

const isBookChapters = (value: unknown): value is BookChapters =>
  typeof value === 'object' && value !== null && Array.isArray((value as BookChapters).chapter)

export function buildBookSummary({ book_name, version_name, learn_num, stage_id, pv_book_id }: BookChapters): BookSummary {
  return { book_name, version_name, learn_num, stage_id, pv_book_id }
}

/** A textbook's chapters, from the device if they are recent. Everybody who asks at the same time shares one request. */
export async function loadBookChapters(client: Client, storage: Cache, bookId: number | string, lifetime = HOUR): Promise<BookChapters> {
  const id = Number(bookId)
  if (!Number.isInteger(id) || id <= 0) throw new DeadEnd('无效的教材id')

  const known = storage.getCache(chaptersKey(id))
  if (isBookChapters(known)) return known
  if (known !== null) storage.remove(chaptersKey(id))

  const book = await sharedLoads(client, storage)(String(id), () => fetchChapters(client, storage, id, lifetime))
  // Everybody gets chapters of their own, as from the device.
  return structuredClone(book)
}

function sharedLoads(client: Client, storage: Cache) {
  const byStorage = loads.get(client) ?? new WeakMap<Cache, ReturnType<typeof createSharedLoads>>()
  const share = byStorage.get(storage) ?? createSharedLoads()
  loads.set(client, byStorage.set(storage, share))
  return share
}

async function fetchChapters(client: Client, storage: Cache, id: number, lifetime: number): Promise<BookChapters> {
  const { data } = await client.request('/api/product/yw/chapters/get', { book_id: id })
  const book = decodeResponsePayload<unknown>(data)
  if (!isBookChapters(book)) throw new Error('教材加载失败')
  tryToKeep(storage, chaptersKey(id), book, lifetime)
  tryToKeep(storage, bookSummaryKey(id), buildBookSummary(book), lifetime)
  return book
}
