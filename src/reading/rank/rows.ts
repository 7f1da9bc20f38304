import { defaultAvatar, normalizeAvatar } from '@/core/profile/avatar'
import type { ReadingRankRow } from '@/study/lessons/rankRow'

/** A place on a leaderboard. */
export interface RankedPupil extends Partial<Omit<ReadingRankRow, 'score'>> {
  score?: number | string
  /** Only on leaderboards of a class: the kind of task, and how long it took. */
  behavior?: string
  duration?: string
}

/** Whether the pupil chose a picture. */
export const hasCustomAvatar = (avatar = ''): boolean => normalizeAvatar({ avatar }) !== defaultAvatar && !avatar.includes('default_user_logo')

export const wholeScore = (score: unknown): number => Math.trunc(Number(score)) || 0
