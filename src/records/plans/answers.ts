/** One task of a day, as the server sends it. */
export interface PlanTask {
  id: number
  action: string
  /** Name of the action, for the tag. */
  action_cn?: string
  title?: string
  tag?: string
  /** Words or passages that the task is about. */
  sections?: string[]
  desc?: string
  is_done?: boolean | number
  /** What the task works on: a text, a lesson's words or a document. Some need nothing. */
  entity_id?: number
  week?: number
  day?: number
  type_cn?: string
  day_desc?: string
  unit_name?: string
  chapter_name?: string
}

/** The tasks of a day with what is said about it. */
export interface PlanDay {
  list?: PlanTask[]
  week?: number
  day?: number
  day_desc?: string
  title?: string
  unit_name?: string
}

/** A day is a list of tasks, or such a list with what is said about it, or several lists under names of their own. */
export type PlanDayAnswer = PlanTask[] | PlanDay & { [group: string]: unknown }

export interface PlanInfo {
  plans?: Record<string, Record<string, PlanDayAnswer>>
  percentage?: number
  /** On so many days the pupil has worked on the plan. */
  days?: number
}
