/*
 * Loads the pupil's stars for the book in the shared state and puts them out on request. Both
 * methods write into the state that the chapter list owns, and act on an answer only while it is
 * still wanted. A successful reset ends by loading the stars anew.
 */
import { ApiError } from '@/core/api/errors'
import type { LearningService } from '@/core/learning/service'
import type { ArticleStars } from '@/core/learning/stars'
import type { PageSession } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import type { showToast } from '@/platform/dialogs'

interface ChapterStars {
  state: { book: object | null, bookId: number, stars: ArticleStars | null, confirmation: boolean, resetting: boolean }
  session: PageSession
  user(): UserRecord | null
  learning: Pick<LearningService, 'stars' | 'reset'>
  showToast: typeof showToast
}

/** The pupil's stars in the book that is shown. */
export function createChapterStars({ state, session, user, learning, showToast }: ChapterStars) {
  const begin = session.latest()

  async function refresh(): Promise<void> {
    const userid = user()?.userid
    // Begun before the early returns, so that even a call without a request outdates the answers
    // still under way.
    const isWanted = begin()
    if (!state.book || !session.visible) return
    // With nobody signed in the stars are known to be dark; null would mean unknown.
    if (!userid) {
      state.stars = {}
      return
    }
    try {
      const stars = await learning.stars(userid, state.bookId)
      if (isWanted()) state.stars = stars
    }
    catch {
      // The stars stay as they are until the next showing.
    }
  }

  /** Puts out all stars of the book. */
  async function reset(): Promise<void> {
    const userid = user()?.userid
    if (!userid || !state.book) return
    const view = session.capture()
    // A change of pupil outdates the reset too, though the page stays in view.
    const isWanted = () => session.valid(view) && user()?.userid === userid
    Object.assign(state, { confirmation: false, resetting: true })
    try {
      await learning.reset(state.bookId)
      if (!isWanted()) return
      showToast({ title: '重置成功~' })
      void refresh()
    }
    catch (error) {
      if (isWanted()) showToast({ title: error instanceof ApiError ? error.message : '网络开小差了，请稍后再试' })
    }
    finally {
      state.resetting = false
    }
  }

  return { refresh, reset }
}
