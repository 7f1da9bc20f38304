import { textbookCatalog } from '@/core/books'
import type { UserRecord } from '@/core/session/user'
import { api } from '@/core/services'

type Id = number | string

export interface ReviewArticle {
  id: number
  title?: string
  author?: string
  author_age?: string
  /** What is due: reciting it, or going over it. */
  action_cn?: string
  category?: string
  abstract?: string
  is_done?: boolean | number
  /** The recitation with which it was done. */
  record_id?: Id
}

export interface ReviewDay {
  date: string
  /** From 1, counted from the plan's begin. */
  day: number
  /** 0 is Sunday. */
  week: number
  articles?: ReviewArticle[]
}

export interface ReviewPlanReply {
  status: 'not-start' | 'started' | 'finished'
  today: string
  done_days?: number
  done_percent?: number
  plans: ReviewDay[]
}

export const reviewPlanApi = {
  books: () => textbookCatalog.query(),
  async list(userid: UserRecord['userid'], book_id: Id): Promise<ReviewPlanReply | null> {
    return (await api.request('/api/product/yw/roda/plans', { userid, book_id })).data
  },
  async start(userid: UserRecord['userid'], book_id: Id): Promise<void> {
    await api.request('/api/product/yw/roda/plan/start', { userid, book_id })
  },
  async reset(book_id: Id): Promise<void> {
    await api.request('/api/product/yw/roda/plan/reset', { book_id })
  },
}
