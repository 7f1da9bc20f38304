/*
 * Reads a pupil's review plan for one book through the storage helper and drops the kept answer
 * once the plan was started or reset. Both changes forget the same key that reading uses, so a
 * later list can't serve the plan from before the change.
 */
import { textbookCatalog } from '@/core/books'
import type { UserRecord } from '@/core/session/user'
import { api, storage } from '@/core/services'
import { askUnlessAway, forgetAnswer } from '@/core/storage/remember'
import type { ReviewPlanReply } from './answers'

type Id = number | string

const placeOf = (userid: Id, book_id: Id) => `review-plan:${userid}:${book_id}`

export const reviewPlanApi = {
  books: () => textbookCatalog.query(),
  list: (userid: UserRecord['userid'], book_id: Id): Promise<ReviewPlanReply | null> =>
    askUnlessAway(storage, placeOf(userid, book_id), async () => (await api.request('/api/product/yw/roda/plans', { userid, book_id })).data),
  async start(userid: UserRecord['userid'], book_id: Id): Promise<void> {
    await api.request('/api/product/yw/roda/plan/start', { userid, book_id })
    forgetAnswer(storage, placeOf(userid, book_id))
  },
  async reset(userid: UserRecord['userid'], book_id: Id): Promise<void> {
    // The request names only the book; userid just finds the kept answer. If the request throws,
    // that answer stays.
    await api.request('/api/product/yw/roda/plan/reset', { book_id })
    forgetAnswer(storage, placeOf(userid, book_id))
  },
}
