import { urlBases } from '@/core/config/settings'
import type { PageSession } from '@/core/page/pageSession'
import type { TaskCompletionResult } from '@/core/points/service'

const SENIOR_SCHOOL = 3
const ENCOURAGED_FROM = 80
/** From these scores on the spoken tip is a praise, by level of difficulty. */
const praisedFrom = (level: number) => level >= 2 ? 85 : 90

/** What is said about a new score. */
export const spokenTip = (score = 0, level = 1): string => `${urlBases.cos}/yw-static/mp3/read-tips-00${score >= praisedFrom(level) ? 1 : 2}.mp3`

/** The picture that greets it; seniors are too old for one. */
export function encouragementFor(score = 0, stage: unknown): '' | 'high' | 'low' {
  if (Number(stage) === SENIOR_SCHOOL) return ''
  return score >= ENCOURAGED_FROM ? 'high' : 'low'
}

/** What of a report's state greets a new score. */
interface Greeted {
  tipUrl: string
  encouragement: '' | 'high' | 'low'
  reward: TaskCompletionResult | null
}

/** A new score is greeted by a voice at once, and by points and a picture when its stars have landed. */
export function createGreeting(state: Greeted, session: Pick<PageSession, 'capture' | 'valid'>) {
  let isSpoken = false
  let hasLanded = false

  return {
    /** False if the pupil left before the points were known: then it is to begin again. */
    async begin(points: Promise<TaskCompletionResult | null> | null, tip: string, encouragement: Greeted['encouragement']): Promise<boolean> {
      const view = session.capture()
      // The tip speaks before the recording does, so it can't wait for the points.
      if (!isSpoken) state.tipUrl = tip
      isSpoken = true
      const reward = await points
      if (!session.valid(view)) return false
      state.reward = reward
      if (!reward?.is_popup) state.encouragement = encouragement
      return true
    },
    /** From now on the pupil sees it. */
    land(): void {
      hasLanded = true
    },
    /** The page is hidden. What its pupil hasn't seen yet waits there. */
    hide(): void {
      state.tipUrl = ''
      if (!hasLanded) return
      state.encouragement = ''
      // The gift card stays on the page.
      if (!state.reward?.show_goods) state.reward = null
    },
    /** The next pupil is greeted anew. */
    forget(): void {
      isSpoken = hasLanded = false
      Object.assign(state, { tipUrl: '', encouragement: '', reward: null })
    },
  }
}
