/*
 * Sends a like and counts it once the server has accepted it, so a failure leaves the number as it
 * was. Two tokens taken beforehand decide what a late answer may do: one guards the state, the
 * other the error message.
 */
import { plainMessageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import type { ReportKind } from '../records'
import type { ReportPage, ReportTools } from './context'
import { reportKinds } from './kinds'

interface LikedReport {
  kind: ReportKind
  state: { recordId: string, likes: number, liked: boolean, liking: boolean }
  session: PageSession
  page: Pick<ReportPage, 'user'>
  tools: Pick<ReportTools, 'api' | 'showToast' | 'track'>
}

/** Likes the record behind a report; everybody can do so once. */
export async function likeReport({ kind, state, session, page, tools }: LikedReport, source: string): Promise<void> {
  const user = page.user()
  // The flag is set before the first await, so the second of two quick taps ends here.
  if (!session.visible || !user || !state.recordId || state.liked || state.liking) return
  // A heart that was given stays, also if the viewer has looked away meanwhile.
  const gift = session.captureOperation()
  const view = session.capture()
  state.liking = true
  tools.track('en_likes', { click: state.likes + 1, source_page: source })
  try {
    await tools.api.like({ userid: user.userid, record_id: state.recordId, from: reportKinds[kind].likedAs })
    if (session.validOperation(gift)) Object.assign(state, { likes: state.likes + 1, liked: true })
  }
  catch (error) {
    // Whoever has left the view isn't told of the failure.
    if (session.valid(view)) tools.showToast({ title: plainMessageOf(error, '点赞失败，请重试') })
  }
  finally {
    // An outdated answer mustn't release a flag that may belong to another like by now.
    if (session.validOperation(gift)) state.liking = false
  }
}
