export interface TongueTwisterItem {
  id: number
  title: string
  /** Pupils who have read it. */
  learn_count: number
  /** The pupil's own best. */
  highest_score: number
  user_record_id?: number
}
