export interface PointsBalance {
  info?: { total_usable_point?: number | string, total_un_gain_point?: number | string }
}

interface WishedGift { id: number | string, name: string, cover: string, vip_point_num?: number | string }

/** The answer to a completed task. */
export interface TaskCompletion {
  /** What the daily limit still allows. */
  can_gain_point?: number | string
  /** What this task earned. */
  un_gain_point?: number | string
  /** The part of it that is added on screen when it is claimed. */
  vip_extra_point?: number | string
  record_id?: number | string
  /** What the pupil may spend before the claim. */
  total_usable_point?: number | string
  total_gain_point?: number | string
  gift_goods?: WishedGift | null
  /** What this reward unlocks. */
  will_exchange_goods?: Pick<WishedGift, 'name' | 'cover'> | null
}
