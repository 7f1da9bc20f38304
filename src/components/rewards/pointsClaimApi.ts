import type { ApiClient } from '@/core/api/client'
import { payOnce } from '@/core/api/payOnce'
import type { UserRecord } from '@/core/session/user'

export interface RecommendedGift { id: number | string, name: string, cover: string }

interface ClaimAnswer { gain_status?: number | string, total_usable_point?: number | string }

const FAILED = 1

/** A reward is claimed once, whether on a report or in the task centre. */
export const claimOnce = <Answer>(userid: UserRecord['userid'], recordId: number | string, claim: (repeat_key: string) => Promise<Answer>) =>
  payOnce(`${userid}:reward:${recordId}`, claim)

/** Turns what a task earned into points that can be spent. */
export class PointsClaimApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async recommend({ unionid }: UserRecord): Promise<RecommendedGift[]> {
    const { data } = await this.client.request('/api/product/user/point/goods/recomend', { unionid })
    return data?.goods_recommend_list ?? []
  }

  async claim({ userid, unionid }: UserRecord, recordId: number | string): Promise<ClaimAnswer> {
    const { data } = await claimOnce(userid, recordId, repeat_key =>
      this.client.request('/api/product/user/point/convert/usable', { unionid, record_id: recordId, repeat_key }))
    if (Number(data?.gain_status) === FAILED) throw new Error('领取失败，请重试')
    return data ?? {}
  }
}
