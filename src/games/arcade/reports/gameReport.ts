type Id = number | string

export type GameType = 'whack_a_mole' | 'ninja' | 'balloon' | 'chaizi' | 'polyphonic_match' | 'defense'

export interface GameReportEntry {
  /** 0 for words that have no number. */
  id: number
  error_count: number
  /** How often the word was asked. */
  total_count?: number
  /** Seconds. */
  duration?: number
}

/** A finished game as it is stored. */
export interface GameReport {
  game_type: GameType
  book_id?: Id
  /** The lesson whose words were practised. */
  article_id?: Id
  /** The level that was played. */
  entity_id?: Id
  /** Whole seconds of play. */
  duration: number
  stars?: number
  list: GameReportEntry[]
}

export interface StoredGameReport { id: Id, duration?: number, stars?: number }

export interface GameReportDetail {
  game_type?: GameType
  duration?: number | string
  stars?: number
  product_user_id?: Id
  user_avatar?: string
  user_name?: string
  book_id?: Id
  book?: { book_id?: Id, name?: string, version_name?: string }
  error_item_count?: number
  result_detail?: { list?: GameReportDetailEntry[] }
}

export interface GameReportDetailEntry {
  id: Id
  word?: string
  english?: string
  value?: string
  chinese?: string
  py?: string
  error_count?: number
  total_count?: number
}
