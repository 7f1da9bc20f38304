// What the server tells about points, as it reads after `normalizePointsPayload`.

export type Id = number | string

export const GOODS = { coupon: 1, gift: 2, title: 3, frame: 4 } as const

export interface PointsGoods {
  id: Id
  name: string
  cover: string
  /** One of `GOODS`. */
  type: number
  /** The price in points; 0 is free. */
  vip_point_num: number
  /** A decoration that the pupil has already. */
  is_exchange?: boolean
  is_wish?: boolean
  /** Rich text. */
  description?: string
  /** What a decoration looks like on an avatar. */
  show_img?: string
}

export interface PointsInfo {
  info?: { total_usable_point?: number, total_un_gain_point?: number }
  /** Without an id when nothing is wished for. */
  wish_goods?: PointsGoods | { id?: undefined } | null
}

export interface PointsGoodsQuery {
  page: number
  per_page: number
  /** None means all. */
  types: number[]
  min_point?: number
  /** 0: no upper bound. */
  max_point?: number
  channel?: string
}

export const TASK = { open: 1, done: 2, claimable: 3 } as const

export interface PointsTask {
  id: Id
  slug: string
  name: string
  vip_point_num: number
  /** One of `TASK`. */
  task_status: number
  /** The completion that can be claimed. */
  record_id?: Id
  nav_type?: string
  nav_url?: string
  nav_name?: string
  nav_appid?: string
  /** 1: done as soon as its page was opened. */
  is_immediate_complete?: number
  freq?: string
}

export interface PointsTaskList { daily_task_list?: PointsTask[], novice_task_list?: PointsTask[] }

export interface PointsTaskItem {
  detail: { slug: string, times: number, vip_point_num: number, is_expired?: boolean }
  status: { usable_point: number, un_receive_ids?: Id[], done_status: number, done_times: number }
}

/** A line of the history whose type is this one is an exchange of goods. */
export const EXCHANGE = 2

export interface PointsRecord {
  id: Id
  title: string
  type: number
  is_add: boolean
  gain_point: number
  deduct_point: number
  /** The part of an addition that was put aside. */
  un_gain_point: number
  valid_at: string
  expired_at?: string
}

export interface PointsRecordPage { list?: PointsRecord[], summary?: { total_usable_point?: number } }

/** As `gain_status`: the day's limit was reached before, and nothing was credited. */
export const CAPPED = 1

export interface PointsConversion {
  gain_status: number
  /** What this claim credited. */
  gain_points: number
  total_usable_point: number
  /** All that waits to be credited, not only the rest of this claim. */
  un_gain_point: number
}

export interface ExchangeAdRow { user?: string, nickname?: string, avatar?: string, goods?: string }

/** Only their own activity completes these tasks, such as a scored reading. */
export const ACTIVITY_TASK_SLUGS: ReadonlySet<string> = new Set([
  'yw_ai_reading_test', 'yw_poetry_reading', 'teach_yw_read', 'yw_ai_recitation_test', 'yw_poetry_recitation', 'teach_yw_recite',
  'yw_morning_reading', 'yw_sync_read', 'teach_yw_custom_read', 'teach_yw_custom_recite',
])
