export interface UserRecord {
  userid: number | string
  token?: string
  openid?: string
  unionid?: string
  nickname?: string
  avatar?: string
  avatar_frame_img?: string
  honor_title_img?: string
  /** Epoch milliseconds of the account's creation. */
  createtime?: number
  datetime?: string
  family_userids?: string
  /** How often others liked what the pupil did. */
  like_count?: number
  /** Red flowers. */
  user_flower?: number
  [field: string]: unknown
}

export function isUserRecord(value: unknown): value is UserRecord {
  return typeof value === 'object' && value !== null && (value as UserRecord).userid !== undefined && (value as UserRecord).userid !== null
}
