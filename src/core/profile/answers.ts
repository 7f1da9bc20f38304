/** What everybody may see of a pupil. */
export interface PublicUserInfo {
  userid: number | string
  /** Some answers carry `name` instead. */
  nickname?: string
  name?: string
  avatar?: string
}

/** A pupil's counters. A missing one is 0; durations are in milliseconds. */
export interface StudySummary {
  study_days?: number
  listen_count?: number
  read_count?: number
  recite_count?: number
  morning_read_days?: number
  download_count?: number
  online_duration?: number
  /** Its day on the server, like "2026-03-05": on a device in another time zone it may be another one. */
  today?: string
  today_online_duration?: number
  today_record_count?: number
  /** Goes along when the pupil's records are shared, and lets others see them. */
  share_key?: string
}
