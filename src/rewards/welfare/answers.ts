export interface WelfareListItem { id: number | string, title?: string, thumbnail?: string }

/** Study material that is free for who brings enough new users. */
export interface WelfareItem {
  id?: number | string
  /** Markup. */
  content?: string
  /** New users who came through this pupil so far. */
  invite_count?: number
  /** So many are needed. */
  user_amount?: number
  share_title?: string
  share_image?: string
  share_path?: string
}
