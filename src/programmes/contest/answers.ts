import type { UserRecord } from '../../core/session/user'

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
