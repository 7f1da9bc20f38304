/*
 * Brings the rows of the invite lists into one shape for display, with numbers as numbers, a
 * picture, a title and a status text. The status text is derived from the converted values, so the
 * conversion comes first.
 */
import { avatarOrDefault, defaultAvatar } from '@/core/profile/avatar'
import type { InviteRow } from './answers'

export type RecordKind = 'invite' | 'reward' | 'prize'

export interface InviteRecord extends Omit<InviteRow, 'status' | 'prize_type'> {
  id: number | string
  avatar: string
  title: string
  time: string
  mirel: number
  status: number
  prize_type: number
  statusText: string
}

/** As the server writes them. */
export const POINTS_PRIZE = 1
export const PAID = 1
export const UNPAID = 0

/**
 * Exactly 0 offers another claim. A missing status becomes NaN, which equals nothing, and so reads
 * as received.
 */
function inviteRecordStatusText(status: number, prizeType: number): string {
  if (status === UNPAID) return '重新领取'
  return prizeType === POINTS_PRIZE ? '已到账' : '已激活'
}

export function normalizeInviteRow(row: InviteRow): InviteRecord {
  const { created_at: time = '', avatar = '' } = row
  const [status, prize_type] = [Number(row.status), Number(row.prize_type)]
  // The row is spread first so that the converted fields replace its raw ones. The id falls back
  // to the userid and then to time and nickname.
  return {
    ...row,
    id: row.id ?? row.userid ?? `${time}:${row.nickname}`,
    avatar: avatar.includes('default_user_logo') ? defaultAvatar : avatarOrDefault(avatar),
    title: row.reward_title || row.prize_name || '',
    time,
    mirel: Number(row.point_amount) || 0,
    status,
    prize_type,
    statusText: inviteRecordStatusText(status, prize_type),
  }
}
