export type Id = number | string

/** How one character of a game went. */
export interface EliminationWordDetail { id: Id, value: string, py: string, complete_at: number, err_count: number }

/** A game as it is stored. */
export interface EliminationRecord {
  book_id?: Id
  catalog_id: Id
  catalog_name: string
  /** Seconds. */
  duration: number
  stars: number
  word_detail: EliminationWordDetail[]
  word_group_id?: Id
}

/** A stored game with its player. */
export interface EliminationRecordDetail extends EliminationRecord {
  user_id: Id
  user_name?: string
  user_avatar?: string
  word_count?: number
  /** Words with an error. */
  word_err_count?: number
}
