interface PrizePicture { name?: string, description?: string, image_url?: string }

export interface OfferedPrize extends PrizePicture { code: string }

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
  lottery_prizes?: OfferedPrize[]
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

export interface LotteryDraw {
  prize_code?: string
  prize_name?: string
  image_url?: string
  prize_type?: number | string
  status?: number | string
}
