import type { ApiClient } from '@/core/api/client'
import type { UserRecord } from '@/core/session/user'
import { api } from '@/core/services'

type Id = number | string

/** What everybody may see of a contestant. */
export interface Contestant {
  userid: UserRecord['userid']
  nickname?: string
  avatar?: string
  avatar_frame_img?: string
  honor_title_img?: string
  point_num?: number
}

export interface DailyRankRow extends Contestant { record_id: Id, rank: number, score: number }

/** The pupil's own place; without a rank the pupil hasn't taken part. */
export interface DailyRankEntry extends Contestant { rank?: { rank: number, score: number, record_id: Id } | null }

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
