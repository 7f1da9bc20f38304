type Id = number | string

export interface ReviewArticle {
  id: number
  title?: string
  author?: string
  author_age?: string
  /** What is due: reciting it, or going over it. */
  action_cn?: string
  category?: string
  abstract?: string
  is_done?: boolean | number
  /** The recitation with which it was done. */
  record_id?: Id
}

export interface ReviewDay {
  date: string
  /** From 1, counted from the plan's begin. */
  day: number
  /** 0 is Sunday. */
  week: number
  articles?: ReviewArticle[]
}

export interface ReviewPlanReply {
  status: 'not-start' | 'started' | 'finished'
  today: string
  done_days?: number
  done_percent?: number
  plans: ReviewDay[]
}
