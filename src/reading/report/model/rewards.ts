import { identityOf, type ReportContext } from './context'
import { createTaskCompletion, encouragementFor, spokenTip } from './greeting'
import { reportKinds } from './kinds'

interface Visit {
  isReady(): boolean
  /** The report follows upon the reading, and whoever read still looks at it. */
  isFirstShowing(): boolean
  isCurrent(): boolean
}

/** What a pupil gets for a reading, as soon as its report can be seen: points, a word of encouragement, a spoken tip. */
export function createRewards({ kind, state, session, page, tools }: ReportContext, visit: Visit) {
  const tasks = createTaskCompletion(tools)
  let rewarded = ''

  return {
    async give(): Promise<void> {
      const identity = identityOf({ page, state })
      const userid = page.user()?.userid
      if (!visit.isReady() || !userid || !session.visible || !visit.isCurrent()) return
      const token = session.capture()
      // The tip speaks before the recording does, so it can't wait for the reward.
      if (state.flower && kind === 'read') state.tipUrl = spokenTip(state.score ?? 0, state.level)
      const taskSlug = visit.isFirstShowing() ? reportKinds[kind].tasks[state.entrance] : undefined
      const reward = taskSlug ? await tasks.complete({ userid, scoreId: state.scoreId, taskSlug, isShowGoods: state.entrance !== 'homework' }) : null
      if (!session.valid(token)) return
      state.reward = reward
      rewarded = identity
      const isBusy = reward?.is_popup || (kind === 'recite' && state.channel)
      if (state.flower && !isBusy) state.encouragement = encouragementFor(state.score ?? 0, state.stageId)
    },
    isGiven: () => rewarded === identityOf({ page, state }),
    forget: tasks.forget,
  }
}
