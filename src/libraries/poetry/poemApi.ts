/*
 * Turns questions about poems into requests to the server. The lists and summaries go through
 * `ask`, which remembers answers under a key for the path, the pupil and the parameters; the stars
 * go straight to the client.
 */
import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { type ArticleStars, buildArticleStars } from '@/core/learning/stars'
import { api, storage } from '@/core/services'
import { expectedUser } from '@/core/session/currentUser'
import { askUnlessAway } from '@/core/storage/remember'
import type { PoemBook, PoemList, PoemShelves, PoemSummary, PoetList, PoetsPoems } from './answers'

type Id = number | string

/**
 * The catalog doesn't count on this size: it ends a theme at the first empty page, not at a short
 * one.
 */
const THEME_PAGE = 20

/** What the server tells about poems, poets and themes. */
export class PoemApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  summary = (bookId: Id): Promise<PoemSummary> => this.ask('/api/product/yw/poem/summary', { book_id: bookId })
  classify = (): Promise<PoemShelves> => this.ask('/api/product/yw/poem/classifys')
  book = (bookId: Id): Promise<PoemBook> => this.ask('/api/product/yw/poem/list/by/book', { book_id: bookId })
  authors = (): Promise<PoetList> => this.ask('/api/product/yw/poem/author/list')
  author = (authorId: Id): Promise<PoetsPoems> => this.ask('/api/product/yw/poem/list/by/author', { author_id: authorId })
  theme = (themeId: Id, page: number): Promise<PoemList> => this.ask('/api/product/yw/poem/list/by/theme', { theme_id: themeId, page, per_page: THEME_PAGE })

  /**
   * Nothing is remembered here, so a failed request reaches the caller, which has to handle it.
   */
  async stars(articleIds: number[], userid: Id): Promise<ArticleStars> {
    const { data } = await this.client.request('/api/product/yw/learning/query/v4', { article_ids: articleIds, userid })
    return buildArticleStars(data?.light_ups)
  }

  /** The lists tell how far the pupil has come: without a network, as far as when they were last seen. */
  private ask<Path extends CallPath>(path: Path, params: Record<string, unknown> = {}): Promise<Partial<AnswerOf<Path>>> {
    // Built from the values alone, in the order they are passed: page 2 of theme 1 for pupil 7
    // ends in ':7:1:2:20'. The pupil's id keeps one pupil's progress from being shown to another.
    const key = [path, expectedUser()?.userid, ...Object.values(params)].join(':')
    // An answer without data becomes an empty object, so callers can destructure it with defaults.
    return askUnlessAway(storage, key, async () => (await this.client.request(path, params)).data ?? {})
  }
}

export const poemApi = new PoemApi()
