/** One day's contest. */
export interface ContestResult {
  date_at: string
  score: number
  /** 0 when it was too low for a place. */
  rank: number
}

/** How often the pupil came first, second and third, and how often the pupil took part. */
export interface ContestSummary { rank_one?: number, rank_two?: number, rank_three?: number, total?: number }
