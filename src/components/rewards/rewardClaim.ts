/*
 * Runs the popup that hands out the points of a finished task. begin fills the state from the
 * result and opens a page session; claim books the reward, counts the number up and closes the
 * popup after a delay. Both take a token from the session before they wait for the server, and
 * touch the popup's numbers afterwards only if it still holds. rewardAction decides separately
 * what the button offers.
 */
import { reactive } from 'vue'
import { isRefusal } from '@/core/api/errors'
import { messageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import { pointsService } from '@/core/points'
import type { TaskCompletion } from '@/core/points/answers'
import type { TaskCompletionResult } from '@/core/points/service'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { pointsClaimApi } from '.'
import { giftProgress } from './giftProgress'
import type { RecommendedGift } from './pointsClaimApi'

interface RewardParts {
  user?(): UserRecord | null
  close(): void
  claims?: Pick<typeof pointsClaimApi, 'claim' | 'recommend'>
  points?: Pick<typeof pointsService, 'updatePoints' | 'askAnew'>
  toast?: typeof showToast
}

/**
 * 20 steps of 20 ms take about 400 ms, so the final number stands for a while before the popup
 * closes at 1000 ms.
 */
const STEPS = 20
const STEP = 20
const CLOSE_DELAY = 1000
/** Who has earned less is first shown how to earn more. */
const CLAIM_FROM = 290

type RewardAction = 'claim' | 'earn' | 'exchange' | 'choose'

/** What the popup's one button does. */
export function rewardAction(data: TaskCompletion): RewardAction {
  // With a gift wished for, 290 accumulated points give 'claim' and 289 give 'earn'. Without one
  // the points don't matter.
  const { gift, exchange, accumulated } = giftProgress(data)
  if (gift) return accumulated >= CLAIM_FROM ? 'claim' : 'earn'
  return exchange ? 'exchange' : 'choose'
}

/** The popup with the points of a reading: they are claimed once, counted up, and then it closes. */
export function createRewardClaim({ user = currentUser, close, claims = pointsClaimApi, points = pointsService, toast = showToast }: RewardParts) {
  const session = new PageSession(user)
  const state = reactive({ displayed: 0, usable: 0, recommended: [] as RecommendedGift[], isBusy: false })
  let isClaimed = false

  // start is fixed by the first call and handed on, so each step is measured from the same number.
  // From 100 to 150 the first step shows 103 (102.5 rounded) and the twentieth exactly 150. A
  // target that is not higher leaves the number alone.
  function countUp(target: number, step = 1, start = state.displayed): void {
    if (step > STEPS || target <= start) return
    session.later(() => {
      state.displayed = Math.round(start + (target - start) * step / STEPS)
      countUp(target, step + 1, start)
    }, STEP)
  }

  return {
    state,

    /** Without a reward everything that was under way ends. */
    async begin(result: TaskCompletionResult | null): Promise<void> {
      // Comes before the checks, so that an empty result also ends the popup before it.
      session.hide()
      const viewer = user()
      if (!result?.is_popup || !viewer) return
      const { point, total } = giftProgress(result.data ?? {})
      isClaimed = false
      Object.assign(state, { displayed: point, usable: total, recommended: [] })
      session.show()
      const token = session.capture()
      // Recommendations are an extra: if they fail, the popup stays open with none.
      const recommended = await claims.recommend(viewer).catch(() => [])
      if (session.valid(token)) state.recommended = recommended
    },

    async claim(data: TaskCompletion): Promise<void> {
      const claimer = user()
      // isBusy covers the time of the request, isClaimed the second after it in which the popup is
      // still open.
      if (!session.visible || !claimer || !data.record_id || state.isBusy || isClaimed) return
      const token = session.capture()
      // With a gift, begin shows the points without the extra ones. Of 50 points with 10 extra it
      // shows 40, and the claim counts up to 50.
      const target = state.displayed + giftProgress(data).extra
      state.isBusy = true
      try {
        const { total_usable_point } = await claims.claim(claimer, data.record_id)
        // The points are booked, but this popup is over: only the balance is fetched again.
        if (!session.valid(token)) return void points.askAnew()
        isClaimed = true
        state.usable = Number(total_usable_point) || 0
        points.updatePoints(total_usable_point)
        countUp(target)
        session.later(close, CLOSE_DELAY)
      }
      catch (error) {
        // Perhaps only the answer was lost.
        void points.askAnew()
        if (!session.valid(token)) return
        toast({ title: messageOf(error, '领取失败，请重试') })
        // It was claimed elsewhere.
        if (isRefusal(error)) close()
      }
      finally {
        // Needs no valid token: begin doesn't reset isBusy, so a claim that outlived its popup
        // would otherwise block the next one.
        state.isBusy = false
      }
    },

    dispose: () => session.dispose(),
  }
}
