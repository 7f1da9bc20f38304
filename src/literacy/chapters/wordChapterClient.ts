import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { api, storage as storageService } from '@/core/services'
import { expectedUser } from '@/core/session/currentUser'
import { fetchShareDetail } from '@/core/share/details'
import { askUnlessAway, rememberForAway } from '@/core/storage/remember'
import type { StorageService } from '@/core/storage/service'
import type { WordChapter, WordStars } from './answers'

type Id = number | string

const HOUR = 3_600_000

export class WordChapterClient {
  constructor(
    protected client: Pick<ApiClient, 'request'> = api,
    protected storage: Pick<StorageService, 'getCache' | 'setCache'> = storageService,
    private random = Math.random,
  ) {}

  /** Kept for 3 to 6 hours, so that not everybody asks again at the same time. */
  chapters(book_id: Id): Promise<WordChapter> {
    return rememberForAway(this.storage, `newword_chapters:book_id=${book_id}`, HOUR * (3 + 3 * this.random()), async () => {
      const { data } = await this.client.request('/api/product/yw/book/word/chapters/get', { book_id })
      return decodeResponsePayload(data)
    })
  }
}

export class WordChapterApi extends WordChapterClient {
  async stars(userid: Id, book_id: Id): Promise<WordStars> {
    return (await this.client.request('/api/product/yw/word/learning/query', { userid, book_id })).data ?? {}
  }

  /** The lessons with which the pupil has finished the elimination game. */
  completed(book_id: Id): Promise<Id[]> {
    return askUnlessAway(this.storage, `xxl-lessons:${expectedUser()?.userid}:${book_id}`, async () =>
      (await this.client.request('/api/product/yw/game/xxl/catalog/get', { book_id })).data?.catalog_id ?? [])
  }

  /** What the cards of the elimination game say and show. */
  shareInfo = () => fetchShareDetail(4)
}
