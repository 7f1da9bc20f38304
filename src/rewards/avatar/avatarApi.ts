/*
 * Gathers the requests that the avatar page needs, reusing those of the points shop for prices,
 * balance and exchange. Goods are asked for one kind at a time, as a single page of up to 100, and
 * a missing list becomes an empty one.
 */
import { fetchProfile } from '@/core/profile/lookups'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { PointsGoodsApi } from '../points/shared/api'
import type { Id, PointsGoods } from '../points/shared/records'

/** More decorations of a kind there never are. */
const ALL = 100

export const AvatarApi = {
  profile: () => fetchProfile(api),

  async goods(type: number): Promise<PointsGoods[]> {
    return (await PointsGoodsApi.goods({ page: 1, per_page: ALL, types: [type] })).list ?? []
  },

  info: PointsGoodsApi.info,
  exchange: PointsGoodsApi.exchange,

  /** Tells what has changed in the profile. */
  async wear(goods_id: Id, goods_type: number): Promise<Partial<UserRecord>> {
    return (await api.request('/api/product/user/costume/set', { goods_id, goods_type })).data ?? {}
  },
}
