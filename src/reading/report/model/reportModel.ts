import { PageSession } from '@/core/page/pageSession'
import type { ReportKind } from '../records'
import type { ReportContext, ReportPage, ReportTools } from './context'
import { isPoem } from './fields'
import { createShareFollowUp } from './followUp'
import { challengeCard, createJourneys, reportCard, type ShareChoice } from './journeys'
import { reportKinds } from './kinds'
import { likeReport } from './like'
import { createReportLoader } from './loading'
import { progressFeedback } from './progress'
import { createRewards } from './rewards'
import { createReportState, noReport, readReportQuery } from './state'

const GUIDED_FROM = 90

/** A pupil's own report of one reading or recitation: what it shows, and where it leads. */
export function createReportModel(kind: ReportKind, page: ReportPage, tools: ReportTools) {
  const state = createReportState(kind)
  const session = new PageSession(page.user)
  const context: ReportContext = { kind, state, session, page, tools }

  /** The page was opened right after the reading. */
  let isFresh = false
  let isReady = false

  const loader = createReportLoader(context, () => rewards.give())
  const rewards = createRewards(context, {
    isReady: () => isReady,
    isFirstShowing: () => isFresh,
    isCurrent: loader.isCurrent,
  })
  const followUp = createShareFollowUp(context)
  const journeys = createJourneys(context)

  const model = {
    state,
    get progressDetail() {
      return progressFeedback(state.score, state.progress)
    },
    /** Whoever read a poem or a text to be recited so well, and all of it, may try it by heart. */
    get showReciteGuide() {
      return kind === 'read' && state.chapterId > 0 && (state.score ?? 0) >= GUIDED_FROM && !state.sections.length && !state.isUnfinished
        && (isPoem(state.reciteCategory) || state.needRecite)
    },

    load(query: Record<string, string | undefined>): void {
      Object.assign(state, readReportQuery(query))
      isFresh = query.assessment_done === '1' && Number(query.scoreid) > 0
      isReady = false
    },
    ready(): void {
      isReady = true
      void rewards.give()
    },
    async show(): Promise<void> {
      session.show()
      if (!session.visible) return
      void rewards.ask()
      const showing = loader.isCurrent() ? rewards.isGiven() || rewards.give() : loader.fetch()
      followUp.wait()
      await showing
    },
    hide(): void {
      loader.abandon()
      session.hide()
      page.stopAudio()
      Object.assign(state, { weakLoading: false, sharing: false, shared: false, flowerModal: false })
      rewards.hide()
    },
    dispose(): void {
      session.dispose()
      rewards.dispose()
    },
    forget(): void {
      // Another pupil gets no points for this reading, not even after the first one has come back.
      isFresh = false
      session.reset()
      followUp.drop()
      rewards.forget()
      Object.assign(state, noReport(kind))
    },

    /** The stars stand there. */
    landed: rewards.land,

    fetchReport: loader.fetch,
    like: () => likeReport(context, reportKinds[kind].page),
    /** Good readers get the flower at once, the others learn what it takes. */
    getFlower(): void {
      if (!session.visible || !state.flower || page.isPartner()) return
      const isEarned = (state.score ?? 0) >= state.flowerLimit
      state.flowerModal = !isEarned
      if (!isEarned) return
      state.flower = false
      tools.showToast({ title: '小红花+1' })
    },
    ...journeys,
    recite(): void {
      if (session.visible && model.showReciteGuide) journeys.recite()
    },
    share: (choice: ShareChoice = {}) => kind === 'recite' && choice.pk_share === '1' ? challengeCard(state, choice) : reportCard(kind, state),
    /** The messaging app is about to open. */
    sharing: followUp.begin,
    /** It has answered. */
    shared: followUp.end,
  }
  return model
}
