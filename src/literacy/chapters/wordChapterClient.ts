import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { createSharedLoads } from '@/core/api/sharedLoads'
import { api, storage as storageService } from '@/core/services'
import { fetchShareDetail } from '@/core/share/details'
import type { StorageService } from '@/core/storage/service'
import { tryToKeep } from '@/core/storage/tryToKeep'

type Id = number | string

/** A lesson with its new words. */
export interface WordCatalog {
  /** Names the lesson to every practice of words. */
  id: Id
  name: string
  words?: string[]
  /** Longer words. */
  phrases?: unknown[]
  article_id?: Id
}

export interface WordUnit { id: Id, name: string, children?: WordCatalog[] }

/** The lessons of a textbook that teach new words, unit by unit. */
export interface WordChapter { word_chapter?: WordUnit[] }

/** What a pupil has done with the words of each lesson: the names of the lit stars. */
export type WordStars = Record<string, string | readonly string[]>

const HOUR = 3_600_000

export class WordChapterClient {
  private share = createSharedLoads()

  constructor(
    protected client: Pick<ApiClient, 'request'> = api,
    private storage: Pick<StorageService, 'getCache' | 'setCache'> = storageService,
    private random = Math.random,
  ) {}

  /** Kept for 3 to 6 hours, so that not everybody asks again at the same time. */
  async chapters(book_id: Id): Promise<WordChapter> {
    const key = `newword_chapters:book_id=${book_id}`
    return this.storage.getCache<WordChapter>(key) ?? this.share(key, async () => {
      const { data } = await this.client.request('/api/product/yw/book/word/chapters/get', { book_id })
      const chapters = decodeResponsePayload<WordChapter>(data)
      tryToKeep(this.storage, key, chapters, HOUR * (3 + 3 * this.random()))
      return chapters
    })
  }
}

export class WordChapterApi extends WordChapterClient {
  async stars(userid: Id, book_id: Id): Promise<WordStars> {
    return (await this.client.request<WordStars | null>('/api/product/yw/word/learning/query', { userid, book_id })).data ?? {}
  }

  /** The lessons with which the pupil has finished the elimination game. */
  async completed(book_id: Id): Promise<Id[]> {
    return (await this.client.request<{ catalog_id?: Id[] } | null>('/api/product/yw/game/xxl/catalog/get', { book_id })).data?.catalog_id ?? []
  }

  /** What the cards of the elimination game say and show. */
  shareInfo = () => fetchShareDetail(4)
}
