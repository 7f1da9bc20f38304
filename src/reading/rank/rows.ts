import { defaultAvatar, normalizeAvatar } from '@/core/profile/avatar'

/** A place on a leaderboard. */
export interface ReadingRankRow {
  record_id?: number | string
  chapter_id?: number
  /** Difficulty of the reading, 1 to 3. */
  level?: number
  /** 0 or missing when the pupil's own reading isn't good enough for a place. */
  rank?: number
  nickname?: string
  avatar?: string
  avatar_frame_img?: string
  honor_title_img?: string
  point_num?: number
  score?: number | string
  /** Only on leaderboards of a class: the kind of task, and how long it took. */
  behavior?: string
  duration?: string
}

/** Whether the pupil chose a picture. */
export const hasCustomAvatar = (avatar = ''): boolean => normalizeAvatar({ avatar }) !== defaultAvatar && !avatar.includes('default_user_logo')

export const wholeScore = (score: unknown): number => Math.trunc(Number(score)) || 0
