import { shallowReactive } from 'vue'
import { exchangeOf, isUnanswered } from '@/core/api/payOnce'
import { pointsService } from '@/core/points'
import { usePointsStore } from '@/core/points/store'
import { normalizeAvatar } from '@/core/profile/avatar'
import type { UserRecord } from '@/core/session/user'
import { PointsMallApi } from './api'
import type { ExchangeAdRow, PointsGoods } from './records'

export interface ExchangeAdItem { nickname: string, avatar: string, goods: string }

type Priced = Pick<PointsGoods, 'id' | 'vip_point_num'>
type AccountApi = Pick<typeof PointsMallApi, 'info'> & Partial<Pick<typeof PointsMallApi, 'ads'>>

const toNumber = (value: unknown) => Number(value) || 0

const toAdItem = ({ user, nickname, avatar, goods }: ExchangeAdRow): ExchangeAdItem =>
  ({ nickname: user || nickname || '', avatar: normalizeAvatar({ avatar }), goods: goods ?? '' })

/** What a pupil has, waits for and saves for, as one page shows it. Every new balance is told to the rest of the app. */
export function createPointsAccount(
  getUser: () => UserRecord | null,
  /** The page that owns the account is in view. */
  isActive: () => boolean,
  api: AccountApi = PointsMallApi,
  full = true,
) {
  /** Only the answer to the latest question counts, and none that is older than a claim or an exchange. */
  let asked = 0

  /** An answer got lost: the points may have been taken already. */
  const isPerhapsPaid = (goods: PointsGoods['id']) => isUnanswered(exchangeOf(getUser()?.userid ?? '', goods))

  const account = shallowReactive({
    state: shallowReactive({
      /** Another page may have spent some. */
      get points(): number {
        return usePointsStore().points
      },
      delay: 0,
      /** This page has asked. */
      isKnown: false,
    }),
    wish: null as PointsGoods | null,
    ads: [] as ExchangeAdItem[],

    /** The price of what is wished for. */
    get cost(): number {
      return toNumber(account.wish?.vip_point_num)
    },

    /** Whether the points are enough. Without a balance the server judges. */
    affords: ({ id, vip_point_num }: Priced): boolean => !account.state.isKnown || account.state.points >= vip_point_num || isPerhapsPaid(id),

    /**
     * To be called before an exchange. What it returns takes the price off once the exchange is made, until the server tells the new balance.
     * Where that was asked for meanwhile, or after an earlier try, the price may be off already.
     */
    beginPayment({ id, vip_point_num }: Priced): () => void {
      const isRepeated = isPerhapsPaid(id)
      const before = asked
      return () => {
        if (account.state.isKnown && !isRepeated && asked === before) account.update(Math.max(0, account.state.points - vip_point_num))
      }
    },

    /** Fails when the balance couldn't be loaded; the one before it stays. */
    async refresh(): Promise<void> {
      const user = getUser()
      const question = ++asked
      if (!user) return
      const isWanted = () => isActive() && question === asked && getUser()?.userid === user.userid
      const take = pointsService.ask()
      const ads = api.ads?.().then(({ list }) => (list ?? []).map(toAdItem)).catch(() => [])
      const { info, wish_goods } = await api.info(user, full)
      if (!isWanted()) return
      take(info?.total_usable_point)
      know(info?.total_un_gain_point)
      account.wish = wish_goods?.id ? wish_goods : null
      void ads?.then((items) => {
        if (isWanted()) account.ads = items
      })
    },

    /** Takes what a claim or an exchange has answered. */
    update(points: unknown, delay: unknown = account.state.delay): void {
      asked++
      pointsService.updatePoints(points)
      know(delay)
    },

    reset(): void {
      asked++
      Object.assign(account.state, { delay: 0, isKnown: false })
      Object.assign(account, { wish: null, ads: [] })
    },

    /** An answer that is still on its way counts no longer. */
    cancel(): void {
      asked++
    },
  })

  function know(delay: unknown): void {
    Object.assign(account.state, { delay: toNumber(delay), isKnown: true })
  }

  return account
}

export type PointsAccount = ReturnType<typeof createPointsAccount>
