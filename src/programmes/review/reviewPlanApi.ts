import { textbookCatalog } from '@/core/books'
import type { UserRecord } from '@/core/session/user'
import { api } from '@/core/services'
import type { ReviewPlanReply } from './answers'

type Id = number | string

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
