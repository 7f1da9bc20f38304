import { urlBases } from '@/core/config/settings'
import type { TaskCompletionResult } from '@/core/points/service'
import { identityOf, type ReportContext } from './context'
import { reportKinds } from './kinds'

interface Visit {
  isReady(): boolean
  /** The report follows upon the reading, and whoever read still looks at it. */
  isFirstShowing(): boolean
  isCurrent(): boolean
}

const SENIOR_SCHOOL = 3
const PRAISED_FROM = 80
/** Under this key stands the last report that was rewarded: a browser that reloads the page opens it as fresh as before. */
const REWARDED = 'rewarded_report'
/** From these scores on the spoken tip is a praise, by level of difficulty. */
const praiseFrom = (level: number) => level >= 2 ? 85 : 90

/** What a pupil gets for a reading, as soon as its report can be seen: points, a word of encouragement, a spoken tip. */
export function createRewards({ kind, state, session, page, tools }: ReportContext, visit: Visit) {
  const completions = new Map<string, Promise<TaskCompletionResult | null>>()
  let rewarded = ''

  /** However often the report is shown, its task is completed once. */
  function completeTask(taskSlug: string): Promise<TaskCompletionResult | null> {
    const key = [page.user()?.userid, state.scoreId, taskSlug].join(':')
    const completion = completions.get(key) ?? completeOnce(taskSlug, key).catch(() => null)
    completions.set(key, completion)
    return completion
  }

  async function completeOnce(taskSlug: string, key: string): Promise<TaskCompletionResult | null> {
    if (tools.storage.getRaw(REWARDED) === key) return null
    const result = await tools.points.completeTask({ taskSlug, isShowGoods: state.entrance !== 'homework' })
    try {
      if (result.is_complete) tools.storage.setRaw(REWARDED, key)
    }
    catch {
      // A full device takes nobody's reward away.
    }
    return result
  }

  function encourage(): void {
    const score = state.score ?? 0
    const isBusy = state.reward?.is_popup || (kind === 'recite' && state.channel)
    if (!isBusy && state.stageId !== SENIOR_SCHOOL) state.encouragement = score >= PRAISED_FROM ? 'high' : 'low'
  }

  /** The tip speaks before the recording does, so it can't wait for the reward. */
  function speak(): void {
    const isPraise = (state.score ?? 0) >= praiseFrom(state.level)
    if (kind === 'read') state.tipUrl = `${urlBases.cos}/yw-static/mp3/read-tips-00${isPraise ? 1 : 2}.mp3`
  }

  return {
    async give(): Promise<void> {
      const identity = identityOf({ page, state })
      if (!visit.isReady() || !page.user() || !session.visible || !visit.isCurrent()) return
      const token = session.capture()
      if (state.flower) speak()
      const slug = visit.isFirstShowing() ? reportKinds[kind].tasks[state.entrance] : undefined
      const reward = slug ? await completeTask(slug) : null
      if (!session.valid(token)) return
      state.reward = reward
      rewarded = identity
      if (state.flower) encourage()
    },
    isGiven: () => rewarded === identityOf({ page, state }),
    forget: () => completions.clear(),
  }
}
