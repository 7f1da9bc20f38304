import { DeadEnd } from '@/core/api/errors'
import { loadQuietly, noteFailure } from '@/core/page/loadPage'
import type { ViewToken } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import { freshAssessmentMarker } from '../../practice/opening'
import { identityOf, type ReportContext } from './context'
import { ownReading, ownRecitation } from './fields'
import { isRecordId, reportKinds } from './kinds'
import type { ReportState } from './state'
import { findWeakWords } from './weakWords'

const missing = () => new Error('报告数据缺失')

interface Visit {
  /** The page was opened right after the reading. */
  isFresh(): boolean
  loaded(): Promise<void>
}

/** Fetches the report that the page's address names. */
export function createReportLoader(context: ReportContext, visit: Visit) {
  const { kind, state, session, page, tools } = context
  /** Of the report on the page. */
  let current = ''

  async function readingReport(user: UserRecord, token: ViewToken): Promise<Partial<ReportState> | undefined> {
    const isFresh = visit.isFresh() && state.from === 'newRead' && !state.homeworkId
    const keepsMistakes = isFresh && freshAssessmentMarker.take(user.userid, state.scoreId)
    const mustKeep = () => keepsMistakes && page.user()?.userid === user.userid

    const report = await tools.api.readReport(queryFor(user)).catch((error) => {
      // The next attempt follows upon the reading as this one did.
      if (keepsMistakes) freshAssessmentMarker.leave(user.userid, state.scoreId)
      throw error
    })
    if (!report) throw missing()
    if (session.valid(token) || mustKeep()) void findWeakWords(context, report, token, mustKeep)
    return session.valid(token) ? ownReading(report, user) : undefined
  }

  async function recitationReport(user: UserRecord, token: ViewToken): Promise<Partial<ReportState> | undefined> {
    const report = await tools.api.reciteReport(queryFor(user))
    if (!session.valid(token)) return
    const fields = report && ownRecitation(report, user, state.channel)
    if (!fields) throw missing()
    return fields
  }

  const queryFor = ({ userid }: UserRecord) => ({ record_id: state.scoreId, from_user_id: userid, homework_id: state.homeworkId || null })

  return {
    /** Whether the page shows the report that it should. */
    isCurrent: () => state.loaded && current === identityOf(context),

    async fetch(): Promise<void> {
      const user = page.user()
      if (!session.visible || !user || state.loading) return
      if (!isRecordId(state.scoreId)) {
        noteFailure(state, new DeadEnd('记录已失效'))
        return tools.showToast({ title: state.failure })
      }

      session.reset()
      const token = session.capture()
      Object.assign(state, { liking: false, weakWords: [], weakLoading: false, progress: null })
      await loadQuietly(state, session, async () => {
        const fields = await (kind === 'read' ? readingReport(user, token) : recitationReport(user, token))
        if (!fields) return
        current = identityOf(context)
        Object.assign(state, fields, { loaded: true, flower: state.from === reportKinds[kind].openedFresh })
        void visit.loaded()
      }, '报告加载失败')
    },

    /** What is still on its way will not arrive. */
    abandon(): void {
      if (state.loading || state.weakLoading) state.loaded = false
    },
  }
}
