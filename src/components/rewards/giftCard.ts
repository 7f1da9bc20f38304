import { reactive } from 'vue'
import { isRefusal } from '@/core/api/errors'
import { messageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import { pointsService } from '@/core/points'
import type { TaskCompletion } from '@/core/points/answers'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { pointsClaimApi } from '.'
import { giftProgress } from './giftProgress'

interface GiftCardParts {
  user?(): UserRecord | null
  claims?: Pick<typeof pointsClaimApi, 'claim'>
  points?: Pick<typeof pointsService, 'updatePoints' | 'askAnew' | 'getPoints'>
  go?: typeof navigate
  toast?: typeof showToast
}

/** What a pupil had before a claim, and what came in. */
interface Gain { before: number, gained: number }

export const pointsTasks = '/pkgRewards/pages/mirelTasks/index'

/** A reward that brings the pupil nearer to the wished gift, to be claimed once. */
export function createGiftCard({ user = currentUser, claims = pointsClaimApi, points = pointsService, go = navigate, toast = showToast }: GiftCardParts = {}) {
  const session = new PageSession(user)
  const state = reactive({ usable: 0, isClaimed: false, isBusy: false })

  return {
    state,
    begin(data: TaskCompletion): void {
      session.reset()
      Object.assign(state, { usable: giftProgress(data).total, isClaimed: false, isBusy: false })
    },
    activate(active: boolean): void {
      if (active) session.show()
      else session.hide()
    },
    dispose: () => session.dispose(),

    /** Claims the reward; afterwards it leads to where more can be earned. */
    async tap({ record_id, un_gain_point }: TaskCompletion): Promise<Gain | undefined> {
      const claimer = user()
      if (!session.visible || !claimer || !record_id || state.isBusy) return
      if (state.isClaimed) return void go('navigateTo', { url: pointsTasks })
      // What was claimed is claimed, also if the pupil has looked away meanwhile.
      const claim = session.captureOperation()
      const view = session.capture()
      state.isBusy = true
      try {
        const { total_usable_point } = await claims.claim(claimer, record_id)
        const usable = Number(total_usable_point) || 0
        const gained = Number(un_gain_point) || 0
        if (session.validOperation(claim)) Object.assign(state, { usable, isClaimed: true })
        if (!session.valid(view)) return void points.askAnew()
        points.updatePoints(usable)
        return { before: usable - gained, gained }
      }
      catch (error) {
        // Perhaps only the answer was lost.
        const balance = points.askAnew()
        if (!session.validOperation(claim)) return
        if (session.valid(view)) toast({ title: messageOf(error, '领取失败，请重试') })
        // It was claimed elsewhere.
        state.isClaimed = isRefusal(error)
        await balance
        if (session.validOperation(claim)) state.usable = points.getPoints()
      }
      finally {
        if (session.validOperation(claim)) state.isBusy = false
      }
    },
  }
}
