import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'
import type { DailyRankEntry, DailyRankRow } from './answers'

type Id = number | string

const SHOWN = 50

/** The daily reading contest: each grade and day has a text, which is also the contest's id. */
class DailyChallengeApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  /** The id of the day's text; 0 where there is no contest. */
  async challenge(grade_id: Id, date: string): Promise<number> {
    const { data } = await this.client.request('/api/product/yw/poem/challenge', { grade_id, date })
    const id = Number(data?.id)
    return Number.isSafeInteger(id) && id > 0 ? id : 0
  }

  async ranks(id: number, userid: Id, date: string): Promise<DailyRankRow[]> {
    const { data } = await this.client.request('/api/product/yw/poem/challenge/rank', { id, userid, page: 1, size: SHOWN, date })
    return data?.list ?? []
  }

  async mine(id: number, date: string): Promise<DailyRankEntry | null> {
    return (await this.client.request('/api/product/yw/poem/challenge/user', { id, date })).data
  }
}

export const dailyChallengeApi = new DailyChallengeApi(api)
