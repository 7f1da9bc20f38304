import type { ApiClient } from '../api/client'
import type { ApiResponse } from '../api/errors'
import type { StorageService } from '../storage/service'
import { loadBookChapters } from './chapters'
import type { BookChapters } from './chapterItem'
import { type ArticleStars, buildArticleStars } from './stars'

type Id = number | string

export interface LearningProgress {
  stars: ArticleStars
  /** The text that was studied last. */
  latestArticleId: Id | null
}

/** A textbook's chapters and how far the pupil has come in it. */
export class LearningService {
  constructor(private client: Pick<ApiClient, 'request'>, private storage: StorageService) {}

  book(bookId: Id): Promise<BookChapters> {
    return loadBookChapters(this.client, this.storage, bookId)
  }

  async learning(userid: Id, bookId: Id): Promise<LearningProgress> {
    const { data } = await this.client.request('/api/product/yw/learning/query/v3', { userid, book_id: bookId })
    return { stars: buildArticleStars(data?.light_ups), latestArticleId: data?.latest?.article_id ?? null }
  }

  async stars(userid: Id, bookId: Id): Promise<ArticleStars> {
    return (await this.learning(userid, bookId)).stars
  }

  /** Puts out all stars of the book. */
  reset(bookId: Id): Promise<ApiResponse> {
    return this.client.request('/api/product/yw/learning/reset', { book_id: bookId })
  }
}
