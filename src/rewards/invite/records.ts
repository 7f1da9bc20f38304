import { avatarOrDefault, defaultAvatar } from '@/core/profile/avatar'

export type RecordKind = 'invite' | 'reward' | 'prize'

interface PrizePicture { name?: string, description?: string, image_url?: string }

/** So many friends bring something on top. */
export interface InviteStage {
  threshold: number | string
  prize?: PrizePicture
  claimed?: number | boolean
  can_claim?: number | boolean
  /** Nothing before the claim, 0 while the payout has yet to succeed. */
  status?: number | string | null
}

export interface InviteHome {
  valid_invite_count?: number | string
  point_reward_total?: number | string
  draw_available?: number | string
  stages?: InviteStage[]
  lottery_prizes?: (PrizePicture & { code: string })[]
  recent_winners?: { nickname: string, prize_name: string }[]
}

export interface InvitePage<Row> { list?: Row[], total?: number | string }

export interface InvitePrizeRow {
  id: number | string
  prize_code?: string
  prize_name?: string
  image_url?: string
  prize_type?: number | string
  status?: number | string
  created_at?: string
}

/** A friend, points that were earned, or a prize: what a row holds depends on its list. */
export interface InviteRow extends Partial<InvitePrizeRow> {
  userid?: number | string
  nickname?: string
  avatar?: string
  reward_title?: string
  point_amount?: number | string
}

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

export interface LotteryDraw {
  prize_code?: string
  prize_name?: string
  image_url?: string
  prize_type?: number | string
  status?: number | string
}

/** As the server writes them. */
export const POINTS_PRIZE = 1
export const PAID = 1
export const UNPAID = 0

function inviteRecordStatusText(status: number, prizeType: number): string {
  if (status === UNPAID) return '重新领取'
  return prizeType === POINTS_PRIZE ? '已到账' : '已激活'
}

export function normalizeInviteRow(row: InviteRow): InviteRecord {
  const { created_at: time = '', avatar = '' } = row
  const [status, prize_type] = [Number(row.status), Number(row.prize_type)]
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
