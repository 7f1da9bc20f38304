import { computed, shallowReactive, shallowRef } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { exchangeClaimArticle } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { pointsService } from '@/core/points'
import { fixRichTextImages } from '@/core/richText/fixImages'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { createPointsAccount } from '../shared/account'
import { PointsMallApi } from '../shared/api'
import { GOODS, type PointsGoods } from '../shared/records'
import { createTransfer } from '../shared/transfer'

const SECOND = 1000
/** So long a coupon's conditions stand there to be read. */
const READING_TIME = 10

interface Parts {
  /** The distributor's channel that the pupil belongs to. */
  channel(): string | undefined
  user?(): UserRecord | null
  api?: Pick<typeof PointsMallApi, 'info' | 'ads' | 'detail' | 'exchange' | 'wish'>
  openWeb?(address: string): unknown
}

/** One thing of the mall: what it is, and the ways to wish for it and to get it. */
export function createGoodsDetail({ channel, user = expectedUser, api = PointsMallApi, openWeb = ExternalOpener.openWebview }: Parts) {
  const session = new PageSession(user)
  const account = createPointsAccount(user, () => session.visible, api, false)
  const detail = shallowRef<PointsGoods | null>(null)
  const state = shallowReactive({
    id: 0,
    loading: false,
    failure: '',
    busy: false,
    modal: '' as '' | 'exchange' | 'wish',
    /** Until a coupon can be confirmed. */
    seconds: 0,
  })
  const transfer = createTransfer(session, state)
  const cost = computed(() => detail.value?.vip_point_num ?? 0)
  let countdown: ReturnType<typeof setInterval> | undefined

  async function load(withBalance: boolean): Promise<void> {
    const pupil = user()
    if (!pupil) return
    await loadPage(state, session, async (isWanted) => {
      // Without the balance the goods can be looked at all the same, and the server knows it anyway.
      const [goods] = await Promise.all([api.detail(state.id, pupil, channel()), withBalance && account.refresh().catch(() => {})])
      if (isWanted()) detail.value = { ...goods, description: fixRichTextImages(goods.description) }
    }, '加载失败请重试')
  }

  function close(): void {
    clearInterval(countdown)
    Object.assign(state, { modal: '', seconds: 0 })
  }

  return withSession(session, {
    state,
    detail,
    account,
    cost,

    load(query: Record<string, string>): void {
      state.id = Number(query.goods_id) || 0
    },

    async show(): Promise<void> {
      if (!state.id) return noteFailure(state, new DeadEnd('商品已失效'))
      if (!user()) return
      transfer.show()
      await load(true)
    },

    /** The balance is the same, and to ask for it during an exchange would keep the price from being taken off at once. */
    async renew(): Promise<void> {
      if (!state.id) return
      dropLoad(state)
      await load(false)
    },

    hide(): void {
      account.cancel()
      close()
    },

    forget(): void {
      session.reset()
      account.reset()
      transfer.forget()
      close()
      detail.value = null
      state.failure = ''
    },

    dispose: close,
    close,

    confirm(): void {
      if (!session.visible || !detail.value || state.busy) return
      close()
      if (!account.affords(detail.value)) return showToast({ title: 'mirel不足，无法兑换' })
      state.modal = 'exchange'
      if (detail.value.type !== GOODS.coupon) return
      state.seconds = READING_TIME
      countdown = setInterval(() => {
        state.seconds--
        if (state.seconds <= 0) clearInterval(countdown)
      }, SECOND)
    },

    async exchange(): Promise<void> {
      const pupil = user()
      if (!session.visible || !pupil || !detail.value || state.busy || state.modal !== 'exchange' || state.seconds > 0) return
      close()
      const pay = account.beginPayment(detail.value)
      await transfer.run(true, api.exchange(pupil, state.id), {
        done(_, isBack) {
          if (isBack) return showToast({ title: '兑换成功' })
          pay()
          // What the account asks for would be dropped as soon as the article covers the page.
          void pointsService.askAnew()
          void openWeb(exchangeClaimArticle)
        },
        failed(error) {
          showToast({ title: messageOf(error, '兑换失败') })
          // Perhaps it was paid, and only the answer got lost; or the points were spent elsewhere.
          account.refresh().catch(() => {})
        },
      })
    },

    wish(): void {
      const goods = detail.value
      if (session.visible && goods?.id && goods.vip_point_num && !goods.is_wish) state.modal = 'wish'
    },

    async setWish(): Promise<void> {
      const pupil = user()
      if (!session.visible || !pupil || state.busy || !detail.value || state.modal !== 'wish') return
      await transfer.run(true, api.wish(pupil, state.id), {
        done() {
          detail.value = { ...detail.value!, is_wish: true }
          close()
          showToast({ title: '设置成功' })
        },
        failed: error => showToast({ title: messageOf(error, '设置失败，请重试') }),
      })
    },
  }) satisfies PageModel & Record<string, unknown>
}
