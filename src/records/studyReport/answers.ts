type Id = number | string

interface DoneRecord { id: Id, record_id: Id, title?: string, created_at?: string, error_count?: number, /** Seconds. */ duration?: number }

export interface ScoredRecord extends DoneRecord { action: 'read' | 'recite', from?: string, group?: string, chapter_id?: Id, level?: number, read_sections?: number[], score?: number }

export interface HeardText { id: Id, title?: string, created_at?: string, chapter_id?: Id, group?: string, book_id?: Id }

export interface Dictation extends DoneRecord { from?: string, /** Characters. */ total?: number }

/** What a pupil did on one day. */
export interface DailyStatistic {
  /** Milliseconds. */
  online_duration?: number
  read_count?: number
  recite_count?: number
  listen_count?: number
  write_count?: number
  read_records?: ScoredRecord[]
  recite_records?: ScoredRecord[]
  listen_records?: HeardText[]
  write_records?: Dictation[]
  /** Goes along when the report is shared, and lets others see it. */
  share_key?: string
}
