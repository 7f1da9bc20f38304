import type { ApiClient } from '@/core/api/client'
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

const POEMS = '/api/product/yw/poem/'
const THEME_PAGE = 20

/** What the server tells about poems, poets and themes. */
export class PoemApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  summary = (bookId: Id) => this.ask<PoemSummary>('summary', { book_id: bookId })
  classify = () => this.ask<{ authors?: PoetItem[], themes?: PoemTheme[] }>('classifys')
  book = (bookId: Id) => this.ask<PoemBook>('list/by/book', { book_id: bookId })
  authors = () => this.ask<{ list?: PoetItem[], recommend?: PoetItem[] }>('author/list')
  author = (authorId: Id) => this.ask<{ list?: PoemItem[], author?: { name?: string, intro?: string } }>('list/by/author', { author_id: authorId })
  theme = (themeId: Id, page: number) => this.ask<{ list?: PoemItem[] }>('list/by/theme', { theme_id: themeId, page, per_page: THEME_PAGE })

  async stars(articleIds: number[], userid: Id): Promise<ArticleStars> {
    const { data } = await this.client.request('/api/product/yw/learning/query/v4', { article_ids: articleIds, userid })
    return buildArticleStars(data?.light_ups)
  }

  private async ask<Answer extends object>(name: string, params: Record<string, unknown> = {}): Promise<Answer> {
    return (await this.client.request<Answer | null>(POEMS + name, params)).data ?? {} as Answer
  }
}

export const poemApi = new PoemApi()
