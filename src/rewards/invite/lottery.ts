import { computed, shallowReactive } from 'vue'
import { lotteryGridCodes, urlBases } from '@/core/config/settings'
import { messageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import { showToast } from '@/platform/dialogs'
import { createLotteryLight } from './lotteryLight'
import { PAID, POINTS_PRIZE } from './records'
import type { InviteHome, LotteryDraw } from './answers'

interface Parts {
  session: PageSession
  home(): InviteHome | null
  /** The server draws. */
  draw(): Promise<LotteryDraw>
  /** An answer got lost. The next tap asks for it again, even if it was the last draw. */
  isUnanswered(): boolean
  /** The server has taken a draw, so that many are left. */
  drawn(left: number): void
  /** What the page shows of the draws may be out of date. */
  refresh(): void
  /** The prize is to be named. */
  won(): void
}

export interface LotteryCell { code: string, isCenter: boolean, name: string, sub: string, icon: string }
interface LotteryWin { code: string, name: string, icon: string, desc: string }

const CENTRE = 4
/** Holds the prize that everybody can win. A prize that the grid doesn't know is shown there, too. */
const USUAL_CELL = 5

function cellOf(code?: string): number {
  const cell = code ? lotteryGridCodes.indexOf(code) : -1
  return cell < 0 ? USUAL_CELL : cell
}

function describe({ prize_type, status }: LotteryDraw): string {
  if (Number(prize_type) !== POINTS_PRIZE) return '会员及权益奖品可在「我的奖品」中查看，请联系在线客服领取兑换。'
  return Number(status) === PAID
    ? 'mirel奖励已实时到账，可在活动页「mirel奖励」中查看。'
    : 'mirel发放暂未成功，请在活动页「mirel奖励」中重新领取。'
}

/**
 * The server draws; the light only leads to the prize. A prize that was drawn while the page was left waits until the pupil is back.
 */
export function createLottery({ session, home, draw, isUnanswered, drawn, refresh, won }: Parts) {
  const state = shallowReactive({
    /** From the tap until the prize is named. */
    drawing: false,
    /** The lit cell, or -1. */
    activeIndex: -1,
    win: null as LotteryWin | null,
  })
  const light = createLotteryLight((cell) => { state.activeIndex = cell })
  let isRequested = false
  let result: LotteryDraw | null = null

  const left = computed(() => Number(home()?.draw_available) || 0)

  const prizes = computed(() => lotteryGridCodes.map((code, index): LotteryCell => {
    const { name = '', description: sub = '', image_url: icon = '' } = home()?.lottery_prizes?.find(prize => prize.code === code) ?? {}
    return index === CENTRE ? { code: 'draw', isCenter: true, name: '', sub: '', icon: '' } : { code, isCenter: false, name, sub, icon }
  }))

  function rest(): void {
    light.goOut()
    state.drawing = false
  }

  function showWin(prize: LotteryDraw): void {
    const cell = prizes.value[cellOf(prize.prize_code)]!
    rest()
    result = null
    state.win = {
      code: prize.prize_code || cell.code,
      name: prize.prize_name || cell.name,
      icon: prize.image_url || cell.icon || `${urlBases.static}/assets/orvl/images/invite/item_01.png`,
      desc: describe(prize),
    }
    won()
  }

  return {
    state,
    prizes,
    left,

    async draw(): Promise<void> {
      if (!session.visible || isRequested || state.drawing) return
      const isRepeated = isUnanswered()
      if (left.value <= 0 && !isRepeated) return showToast({ title: '暂无抽奖机会，快去邀请好友吧~' })
      const turn = session.captureOperation()
      isRequested = state.drawing = true
      light.run()
      try {
        const prize = await draw()
        if (!session.validOperation(turn)) return
        isRequested = false
        // A draw that is answered late may have been counted before.
        drawn(Math.max(0, left.value - (isRepeated ? 0 : 1)))
        result = prize ?? {}
      }
      catch (error) {
        if (!session.validOperation(turn)) return
        isRequested = false
        rest()
        if (!session.visible) return
        showToast({ title: messageOf(error, '抽奖失败，请稍后重试') })
        return refresh()
      }
      if (!session.visible) return rest()
      const prize = result
      light.stopOn(cellOf(prize.prize_code), () => {
        showWin(prize)
        refresh()
      })
    },

    /** The pupil is back: the light runs on, or the prize is named that was drawn meanwhile. */
    show(): void {
      if (result) {
        showWin(result)
        return refresh()
      }
      if (!isRequested) return
      state.drawing = true
      light.run()
    },
    hide: rest,
    forget(): void {
      isRequested = false
      result = null
    },
  }
}
