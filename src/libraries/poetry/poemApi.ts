import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { type ArticleStars, buildArticleStars } from '@/core/learning/stars'
import { api } from '@/core/services'

type Id = number | string

/** A poem as the lists show it. */
export interface PoemItem {
  /** The article's id, for poems of the library. */
  id?: number
  /** The lesson's id, for those that stand in a textbook only. */
  pv_chapter_id?: number
  title: string
  author?: string
  /** The poet's dynasty. */
  author_age?: string
  abstract?: string
  cover?: string
}

export interface PoetItem {
  id: number
  name: string
  image_url?: string
  /** The letter under which the poet stands in the list. */
  first_letter?: string
  /** The dynasty, under one name or the other. */
  age?: string
  author_age?: string
  poem_total?: number
}

export interface PoemTheme { id: number, title: string, image_url?: string, intro?: string, poem_total?: number }

/** How far a pupil has come in a textbook's poems or in a collection. */
export interface PoemProgress { book_id: number, book_name?: string, recite_count?: number, total_count?: number }

export interface PoemSummary {
  book?: PoemProgress
  recommend?: PoemProgress[]
  summary?: {
    total_count?: number
    /** Recited with `limit_score` or more. */
    over_count?: number
    limit_score?: number
  }
}

interface PoemBook extends Partial<PoemProgress> { list?: PoemItem[], desc?: string }

const THEME_PAGE = 20

/** What the server tells about poems, poets and themes. */
export class PoemApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  summary = (bookId: Id): Promise<PoemSummary> => this.ask('/api/product/yw/poem/summary', { book_id: bookId })
  classify = (): Promise<{ authors?: PoetItem[], themes?: PoemTheme[] }> => this.ask('/api/product/yw/poem/classifys')
  book = (bookId: Id): Promise<PoemBook> => this.ask('/api/product/yw/poem/list/by/book', { book_id: bookId })
  authors = (): Promise<{ list?: PoetItem[], recommend?: PoetItem[] }> => this.ask('/api/product/yw/poem/author/list')
  author = (authorId: Id): Promise<{ list?: PoemItem[], author?: { name?: string, intro?: string } }> => this.ask('/api/product/yw/poem/list/by/author', { author_id: authorId })
  theme = (themeId: Id, page: number): Promise<{ list?: PoemItem[] }> => this.ask('/api/product/yw/poem/list/by/theme', { theme_id: themeId, page, per_page: THEME_PAGE })

  async stars(articleIds: number[], userid: Id): Promise<ArticleStars> {
    const { data } = await this.client.request('/api/product/yw/learning/query/v4', { article_ids: articleIds, userid })
    return buildArticleStars(data?.light_ups)
  }

  private async ask<Path extends CallPath>(path: Path, params: Record<string, unknown> = {}): Promise<Partial<AnswerOf<Path>>> {
    return (await this.client.request(path, params)).data ?? {}
  }
}

export const poemApi = new PoemApi()
