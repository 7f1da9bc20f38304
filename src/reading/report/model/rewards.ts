import type { TaskCompletionResult } from '@/core/points/service'
import { identityOf, type ReportContext } from './context'
import { createGreeting, encouragementFor, spokenTip } from './greeting'
import { reportKinds } from './kinds'
import { createTaskCompletion } from './taskCompletion'

interface Visit {
  isReady(): boolean
  /** The report follows upon the reading, and whoever read still looks at it. */
  isFirstShowing(): boolean
  isCurrent(): boolean
}

/** What a pupil gets for a reading, as soon as its report can be seen: points, a word of encouragement, a spoken tip. */
export function createRewards({ kind, state, session, page, tools }: ReportContext, visit: Visit) {
  const tasks = createTaskCompletion(tools)
  const greeting = createGreeting(state, session)
  let rewarded = ''

  /** Asked for as soon as the report is opened: whoever leaves before it is there has earned the points all the same. */
  function ask(): Promise<TaskCompletionResult | null> | null {
    const userid = page.user()?.userid
    const taskSlug = visit.isFirstShowing() ? reportKinds[kind].pointsTasks[state.entrance] : undefined
    return userid && taskSlug ? tasks.complete({ userid, scoreId: state.scoreId, taskSlug, isShowGoods: state.entrance !== 'homework' }) : null
  }

  return {
    ask,
    async give(): Promise<void> {
      const identity = identityOf({ page, state })
      if (!visit.isReady() || !page.user() || !session.visible || !visit.isCurrent()) return
      const { flower, channel, level, stageId } = state
      const score = state.score ?? 0
      const tip = flower && kind === 'read' ? spokenTip(score, level) : ''
      const encouragement = flower && !(kind === 'recite' && channel) ? encouragementFor(score, stageId) : ''
      if (await greeting.begin(ask(), tip, encouragement)) rewarded = identity
    },
    land: greeting.land,
    hide: greeting.hide,
    isGiven: () => rewarded === identityOf({ page, state }),
    forget: greeting.forget,
    dispose: tasks.forget,
  }
}
