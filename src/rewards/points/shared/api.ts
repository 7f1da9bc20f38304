/*
 * Turns what the points pages want into requests. Apart from `share`, the calls go through `ask`,
 * which normalizes the data that comes back. Exchanging goods, completing a task and claiming a
 * single completion are wrapped in `payOnce` or `claimOnce`, which supply the `repeat_key` sent
 * along. The calls for goods form a set of their own, which the larger set for the mall takes in.
 */
import { claimOnce } from '@/components/rewards/pointsClaimApi'
import type { CallPath } from '@/core/api/client'
import { exchangeOf, payOnce } from '@/core/api/payOnce'
import type { RequestBody } from '@/core/api/sign'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { fetchShareDetail } from '@/core/share/details'
import { normalizePointsPayload } from './normalize'
import type { ExchangeAdRow, Id, PointsConversion, PointsGoods, PointsGoodsQuery, PointsInfo, PointsRecordPage, PointsTaskItem, PointsTaskList } from './records'

/**
 * Counters and flags are converted in this one place; a request made around it could hand '12' to
 * a page that compares numbers.
 */
const ask = async <Path extends CallPath>(path: Path, params: RequestBody = {}) => normalizePointsPayload((await api.request(path, params)).data)

export const PointsGoodsApi = {
  /** The full form also tells whom the server should take for the user. */
  info: ({ userid, openid, unionid }: UserRecord, full = true): Promise<PointsInfo> =>
    ask('/api/product/user/point/info', full ? { user_id: userid, user_open_id: openid, unionid } : { unionid }),

  goods: (query: PointsGoodsQuery): Promise<{ list?: PointsGoods[] }> => ask('/api/product/user/point/goods/list', { ...query }),

  // The key names the pupil and the goods. The account builds the same one with `exchangeOf` to
  // find an exchange whose answer got lost, so both must keep using it.
  exchange: ({ userid, unionid, is_vip }: UserRecord, goods_id: Id) =>
    payOnce(exchangeOf(userid, goods_id), repeat_key => ask('/api/product/user/point/exchange/goods', { unionid, user_is_vip: is_vip, goods_id, repeat_key })),
}

export const PointsMallApi = {
  ...PointsGoodsApi,

  detail: (goods_id: Id, { unionid }: UserRecord, channel?: string): Promise<PointsGoods> => ask('/api/product/user/point/goods/detail', { unionid, goods_id, channel }),

  records: ({ unionid }: UserRecord, page: number): Promise<PointsRecordPage> => ask('/api/product/user/point/record/list', { unionid, page }),

  tasks: ({ unionid }: UserRecord): Promise<PointsTaskList> => ask('/api/product/user/point/task/list', { unionid }),

  async taskItem(task_slug: string): Promise<PointsTaskItem> {
    const task = await ask('/api/product/user/point/task/item', { task_slug })
    // An answer without these parts becomes a failure here, because the reward page reads into
    // `detail` and `status` without checking.
    if (!task?.detail || !task.status) throw new TypeError('no task')
    return task
  },

  /** Claims one completion, or without its id all pending points. */
  receive({ userid, unionid, is_vip }: UserRecord, record_id?: Id, withUnionid = true): Promise<PointsConversion> {
    // Spreading `false` adds nothing, so without the flag the request has no `unionid` field.
    const params = { ...(withUnionid && { unionid }), user_is_vip: is_vip }
    // A falsy id counts as none and claims everything. That request goes out without a
    // `repeat_key`.
    if (!record_id) return ask('/api/product/user/point/convert/usable', params)
    return claimOnce(userid, record_id, repeat_key => ask('/api/product/user/point/convert/usable', { ...params, record_id, repeat_key }))
  },

  // One key for each pupil and task: pupil 7 with the slug visit gives 7:task:visit.
  complete: ({ userid, is_vip }: UserRecord, task_slug: string) =>
    payOnce(`${userid}:task:${task_slug}`, repeat_key => ask('/api/product/user/point/task/complete', { task_slug, user_is_vip: is_vip, repeat_key })),

  wish: ({ unionid }: UserRecord, goods_id: Id) => ask('/api/product/user/point/set/wish', { unionid, goods_id }),

  /** Who exchanged what lately. */
  ads: (): Promise<{ list?: ExchangeAdRow[] }> => ask('/api/product/user/point/exchange/record/ads'),

  /** What a shared task centre says. */
  share: () => fetchShareDetail(2),
}
