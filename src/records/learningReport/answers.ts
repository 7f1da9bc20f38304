/** A reading that the report tells of. */
export interface ReportedReading { audio_url?: string, score?: number, fluency?: number, accuracy?: number, completion?: number, tips?: string }

/** Milliseconds of a day written like "2026-03-05". */
export interface DayDuration { date: string, duration: number }

/** How good a pupil is at what, from 0 to 100. */
export interface Abilities {
  article_read_score?: number
  article_recite_score?: number
  new_word_score?: number
  listen_score?: number
  task_score?: number
}

/** Durations are in milliseconds. */
export interface StudyData {
  today_read_article_cnt?: number
  today_read_cnt?: number
  today_read_score?: number
  total_read_cnt?: number
  today_recite_article_cnt?: number
  today_recite_cnt?: number
  today_recite_score?: number
  total_recite_cnt?: number
  today_listen_duration?: number
  total_listen_duration?: number
  today_new_word_cnt?: number
  total_new_word_cnt?: number
}

/** What the server found out about a pupil's recent studies. Each part may be missing. */
export interface StudyReport {
  ability?: Abilities
  study_data?: StudyData
  excellent?: { audio_url?: string, tips?: string }
  bad_record?: { chapter_name?: string, myself?: ReportedReading, other?: ReportedReading }
  weekday_durations?: { vip_durations?: DayDuration[], self_durations?: DayDuration[], tips?: string }
  study_durations?: { read_ms?: number, recite_ms?: number, listen_ms?: number, tips?: string }
  is_latest?: number
}

export interface ReportAnswer {
  report_data?: StudyReport | null
  date_at?: string
  /** Goes along when the report is shared, and lets others see it. */
  share_key?: string
}
