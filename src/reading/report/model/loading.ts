/*
 * Fetches a reading or a recitation and assigns it to the state in one step, together with the
 * mark that it is loaded. A token taken at the start lets answers that come too late be dropped.
 * The identity of pupil, record and homework is remembered with each success, so a change of any
 * of them makes the report no longer current.
 */
import { DeadEnd } from '@/core/api/errors'
import { loadQuietly, noteFailure } from '@/core/page/loadPage'
import type { ViewToken } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import { identityOf, type ReportContext } from './context'
import { ownReading, ownRecitation } from './fields'
import { isRecordId, reportKinds } from './kinds'
import type { ReportState } from './state'
import { findWeakWords } from './weakWords'

const missing = () => new Error('报告数据缺失')

/** Fetches the report that the page's address names. */
export function createReportLoader(context: ReportContext, loaded: () => Promise<void>) {
  const { kind, state, session, page, tools } = context
  /** Of the report on the page. */
  let current = ''

  async function readingReport(user: UserRecord, token: ViewToken): Promise<Partial<ReportState> | undefined> {
    const report = await tools.api.readReport(queryFor(user))
    if (!report) throw missing()
    if (!session.valid(token)) return
    // Not awaited: the report appears without its weak characters, which follow later.
    void findWeakWords(context, report, token)
    return ownReading(report, user)
  }

  async function recitationReport(user: UserRecord, token: ViewToken): Promise<Partial<ReportState> | undefined> {
    const report = await tools.api.reciteReport(queryFor(user))
    if (!session.valid(token)) return
    const fields = report && ownRecitation(report, user, state.channel)
    if (!fields) throw missing()
    return fields
  }

  // An empty homework id is sent as null.
  const queryFor = ({ userid }: UserRecord) => ({ record_id: state.scoreId, from_user_id: userid, homework_id: state.homeworkId || null })

  return {
    /** Whether the page shows the report that it should. */
    isCurrent: () => state.loaded && current === identityOf(context),

    async fetch(): Promise<void> {
      const user = page.user()
      if (!session.visible || !user || state.loading) return
      if (!isRecordId(state.scoreId)) {
        // Also reached by '0' or '000', since an id needs a digit other than zero.
        noteFailure(state, new DeadEnd('记录已失效'))
        return tools.showToast({ title: state.failure })
      }

      // The reset comes first, so that the token belongs to this fetch.
      session.reset()
      const token = session.capture()
      // The answer doesn't overwrite all of these: a recitation brings no progress, and weak
      // characters arrive separately.
      Object.assign(state, { liking: false, weakWords: [], weakLoading: false, progress: null })
      await loadQuietly(state, session, async () => {
        const fields = await (kind === 'read' ? readingReport(user, token) : recitationReport(user, token))
        if (!fields) return
        current = identityOf(context)
        Object.assign(state, fields, { loaded: true, flower: state.from === reportKinds[kind].openedFresh })
        // Not awaited, so that loading ends without waiting for what follows.
        void loaded()
      }, '报告加载失败')
    },

    /** What is still on its way will not arrive. */
    abandon(): void {
      // This makes isCurrent answer false, even if the report itself is already there and just its
      // weak characters are pending.
      if (state.loading || state.weakLoading) state.loaded = false
    },
  }
}
