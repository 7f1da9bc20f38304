import { computed, shallowReactive, shallowRef } from 'vue'
import { giftRequestArticle } from '@/core/config/settings'
import type { useDistributionStore } from '@/core/entry/distribution'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadQuietly, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { auth } from '@/core/services'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { createPointsAccount } from '../shared/account'
import { PointsMallApi } from '../shared/api'
import { openRewards } from '../shared/openRewards'
import { CAPPED, GOODS, type PointsGoods } from '../shared/records'
import { createTransfer } from '../shared/transfer'
import { GIFTS, goodsTabs, priceBands } from './catalogue'

const PAGE = 20
const FAILED = '加载失败请重试'
const COUPONS = 1

interface Parts {
  entry: Pick<ReturnType<typeof useDistributionStore>, 'status' | 'assocDistributor' | 'channelSetting'>
  user?(): UserRecord | null
  api?: Pick<typeof PointsMallApi, 'info' | 'ads' | 'goods' | 'exchange' | 'receive'>
  /** The pupil wears something new now. */
  dressed?(): Promise<unknown>
}

export const isDecoration = ({ type }: PointsGoods): boolean => type === GOODS.title || type === GOODS.frame

/** Where points are exchanged: gifts on pages of their own, decorations for the avatar right here. */
export function createPointsMall({ entry, user = expectedUser, api = PointsMallApi, dressed = () => auth.refresh() }: Parts) {
  const session = new PageSession(user)
  const account = createPointsAccount(user, () => session.visible, api)
  const goods = shallowRef<PointsGoods[]>([])
  const state = shallowReactive({
    /** The open tab, and the band of prices. */
    type: GIFTS,
    tag: 0,
    /** The last one that came; 0 before any. */
    page: 0,
    end: false,
    loading: false,
    /** Why the goods or the balance didn't come. */
    failure: '',
    busy: false,
    /** What is about to be exchanged. */
    selected: null as PointsGoods | null,
    confirm: false,
    received: false,
    receivedPoint: 0,
    exchangePopup: false,
    exchangeSucceeded: false,
    exchangeTitle: '',
    exchangeText: '',
    /** The pupil is told how to get more points. */
    toGet: false,
  })
  const transfer = createTransfer(session, state)

  const tabs = computed(() => goodsTabs.filter(({ type }) => type !== COUPONS || Number(entry.channelSetting?.need_mirel_discount_entry) === 1))
  const isEntryKnown = () => entry.status === 'ready' || entry.status === 'error'

  async function list(reset = false): Promise<void> {
    if (!session.visible || !user() || (!reset && state.end)) return
    if (!tabs.value.some(({ type }) => type === state.type)) {
      // Whether this pupil has coupons shows a moment after the start of the app.
      if (state.type === COUPONS && !isEntryKnown()) return
      state.type = GIFTS
    }
    if (reset) dropLoad(state)
    const page = reset ? 1 : state.page + 1
    const { types } = goodsTabs.find(({ type }) => type === state.type)!
    const { min_point, max_point } = priceBands.find(({ tag }) => tag === state.tag)!
    await loadQuietly(state, session, async (isWanted) => {
      const { list: rows = [] } = await api.goods({ page, per_page: PAGE, types, min_point, max_point, channel: entry.assocDistributor?.channel })
      if (!isWanted()) return
      const known = new Set(reset ? [] : goods.value.map(({ id }) => id))
      goods.value = [...reset ? [] : goods.value, ...rows.filter(({ id }) => !known.has(id))]
      Object.assign(state, { page, end: rows.length !== PAGE })
    }, FAILED)
  }

  async function refresh(): Promise<void> {
    const view = session.capture()
    await account.refresh().catch((error) => {
      if (session.valid(view)) noteFailure(state, error, FAILED)
    })
  }

  /** Also when the pupil has left for another page, which shows the avatar. */
  const wearIt = () => void dressed().catch(() => {})

  function tell(exchangeTitle: string, exchangeText = '', toGet = false): void {
    Object.assign(state, { exchangePopup: true, exchangeTitle, exchangeText, toGet })
  }

  const lacks = () => tell('mirel不足，无法兑换', '', true)

  return withSession(session, {
    state,
    goods,
    account,
    tabs,

    load(query: Record<string, string>): void {
      state.type = Number(query.type ?? GIFTS)
    },

    /** Goods that came stay as they were left; only the balance may have changed. */
    async show(): Promise<void> {
      transfer.show()
      if (user()) await Promise.all([refresh(), state.page && !state.failure ? undefined : list(true)])
    },

    hide(): void {
      account.cancel()
      Object.assign(state, { confirm: false, received: false, exchangePopup: false })
    },

    forget(): void {
      session.reset()
      account.reset()
      transfer.forget()
      goods.value = []
      Object.assign(state, { page: 0, end: false, failure: '' })
    },

    list,

    /** The goods of before stay until the new ones come. */
    async renew(): Promise<void> {
      Object.assign(state, { page: 0, end: false })
      await list(true)
    },

    /** The channel of the pupil is known by now. */
    entryKnown(): void {
      if (state.type === COUPONS && !state.page && !state.loading) void list(true)
    },

    filter(type: number, tag = 0): void {
      if (type === state.type && tag === state.tag) return
      goods.value = []
      Object.assign(state, { type, tag, page: 0, end: false })
      void list(true)
    },

    detail(item: PointsGoods): void {
      if (!isDecoration(item)) openRewards('mirelGoodsDetail', { goods_id: item.id })
    },

    contact: () => void ExternalOpener.openWebview(giftRequestArticle),

    /** The button of a decoration. */
    decorate(item: PointsGoods): void {
      if (!session.visible || state.busy) return
      state.exchangeSucceeded = false
      if (item.is_exchange) return tell('重复兑换', '已兑换过此物，我的与排行榜页面可见')
      if (!account.affords(item)) return lacks()
      Object.assign(state, { selected: item, confirm: true })
    },

    closeConfirm(): void {
      state.confirm = false
    },

    async exchange(): Promise<void> {
      const pupil = user()
      const item = state.selected
      if (!session.visible || !pupil || !item || state.busy || !state.confirm) return
      state.confirm = false
      if (!account.affords(item)) return lacks()
      const pay = account.beginPayment(item)
      await transfer.run(true, api.exchange(pupil, item.id).then(wearIt), {
        done() {
          goods.value = goods.value.map(row => row.id === item.id ? { ...row, is_exchange: true } : row)
          state.exchangeSucceeded = true
          tell('兑换成功', '已自动佩戴，我的与排行榜页面可见')
          pay()
          void refresh()
        },
        failed(error) {
          showToast({ title: messageOf(error, '兑换失败') })
          // Perhaps it was paid, and only the answer got lost; or the points were spent elsewhere.
          void refresh()
          void list(true)
        },
      })
    },

    closeExchange(): void {
      state.exchangePopup = false
      if (!state.exchangeSucceeded) return
      state.exchangeSucceeded = false
      void list(true)
    },

    earn(): void {
      state.exchangePopup = false
      openRewards('mirelTasks')
    },

    /** Claims all that was put aside on days when the limit was reached. */
    async receive(): Promise<void> {
      const pupil = user()
      if (!session.visible || !pupil || state.busy) return
      await transfer.run(true, api.receive(pupil), {
        done({ gain_status, gain_points, total_usable_point, un_gain_point }) {
          const isCapped = gain_status === CAPPED
          if (!isCapped) account.update(total_usable_point, un_gain_point)
          // Another device was quicker, and nothing was left.
          if (!isCapped && !gain_points) return showToast({ title: '这份奖励已经领取过了' })
          Object.assign(state, { received: true, receivedPoint: isCapped ? 0 : gain_points })
        },
        failed(error) {
          showToast({ title: messageOf(error, '领取失败') })
          void refresh()
        },
      })
    },

    closeReceived(): void {
      state.received = false
    },
  }) satisfies PageModel & Record<string, unknown>
}

export type PointsMall = ReturnType<typeof createPointsMall>
