/*
 * Fetches the list of books and, for one book, its chapters and the pupil's marks. The list comes
 * from a static file with loosely named fields and goes through normalizeSyncStages before anyone
 * sees it. Client, store and file loader can be replaced, which the tests use.
 */
import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { loadBookChapters } from '@/core/learning/chapters'
import { api, storage } from '@/core/services'
import { rememberForAway } from '@/core/storage/remember'
import type { ListedBook, ListedStage } from './answers'

export interface SyncUnitBook extends ListedBook { book_id: number, book_name: string, term: number, stage_id: number, stage: string }
export interface SyncUnitStage { stage_id: number, stage: string, books: SyncUnitBook[] }

/** What the pupil has done with each text, by its id. */
export type FinishedMarks = Record<string, string[]>

const FILE = `${urlBases.static}/qz-config/vxbl/sync-unit-books.json`
const KEY = 'sync_unit_books_v2'
const HOUR = 3_600_000

/**
 * Turns ids and terms into numbers, since chooseSyncBook compares strictly: { id: '11', name:
 * '一上', term_id: '1' } gets book_id 11, term 1 and '一上' for both names. The book is spread first,
 * so the computed fields win.
 */
export const normalizeSyncStages = (stages: ListedStage[]): SyncUnitStage[] => stages.map(({ books = [], ...stage }) => {
  const place = { stage_id: Number(stage.stage_id), stage: stage.stage }
  return {
    ...place,
    books: books.map(book => ({
      ...book,
      ...place,
      book_id: Number(book.book_id ?? book.id),
      book: book.book ?? book.name ?? book.book_name,
      book_name: book.book_name ?? book.name ?? book.book ?? '',
      term: Number(book.term ?? book.term_id),
    })),
  }
})

/** The books whose units follow those of the textbooks. */
export function createSyncUnitService({ client = api, store = storage, fetchFile = fetchJson as (address: string) => Promise<unknown> } = {}) {
  async function fetchStages(): Promise<ListedStage[]> {
    const stages = await fetchFile(FILE)
    // A captive portal answers every address with a page of its own.
    if (!Array.isArray(stages)) throw new Error('书单格式错误')
    return stages
  }

  return {
    async stages(): Promise<SyncUnitStage[]> {
      // The raw list is what gets kept, so it is normalized on each call. The lifetime varies
      // between 8 and 12 hours.
      return normalizeSyncStages(await rememberForAway(store, KEY, HOUR * (8 + 4 * Math.random()), fetchStages, Array.isArray))
    },
    book: (bookId: number) => loadBookChapters(client, store, bookId, HOUR * (1 + Math.random())),
    async learning(userid: number | string, bookId: number): Promise<FinishedMarks> {
      const { data } = await client.request('/api/product/yw/learning/query/v3', { userid, book_id: bookId })
      // An answer without marks becomes an empty record, which the index counts as 0 rather than
      // unknown.
      return data?.light_ups ?? {}
    },
  }
}

export type SyncUnitService = ReturnType<typeof createSyncUnitService>
export const syncUnitService = createSyncUnitService()
