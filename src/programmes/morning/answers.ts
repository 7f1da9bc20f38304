export interface MorningArticle {
  id: number
  title: string
  category?: string
  full_text?: string | string[]
  /** How often it is to be read, and was. */
  total_times: number
  done_times: number
  is_done?: boolean
  /** Something before it isn't finished. */
  disabled?: boolean
}

export interface MorningDayPlan { day: number, done_count: number, total_count: number, articles: MorningArticle[] }

/** The days of most weeks are asked for when the week is opened. */
export interface MorningWeek { week: number, day_plans: MorningDayPlan[] }
