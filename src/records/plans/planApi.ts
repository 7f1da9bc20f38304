import type { ApiClient } from '@/core/api/client'
import type { TextbookCatalog } from '@/core/books/catalog'
import type { TextbookStage } from '@/core/books/answers'
import type { PlanKind, PlanTab } from './planKinds'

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

/** A day is a list of tasks, or such a list with what is said about it, or several lists under names of their own. */
export type PlanDayAnswer = PlanTask[] | {
  list?: PlanTask[]
  week?: number
  day?: number
  day_desc?: string
  title?: string
  unit_name?: string
  [group: string]: unknown
}

export interface PlanInfo {
  plans?: Record<string, Record<string, PlanDayAnswer>>
  percentage?: number
  /** On so many days the pupil has worked on the plan. */
  days?: number
}

const BASIC = 1
const ADVANCED = 2

export class PlanApi {
  constructor(private client: Pick<ApiClient, 'request'>, private catalog: Pick<TextbookCatalog, 'query'>) {}

  books(): Promise<TextbookStage[]> {
    return this.catalog.query()
  }

  async query(kind: PlanKind, book_id: number | string, tab: PlanTab): Promise<PlanInfo> {
    const path = kind === 'final' ? '/api/product/yw/pre/study/plans/v2' : '/api/product/yw/pre/study/plans'
    const { data } = await this.client.request(path, { book_id, ...levelOf(kind, tab) })
    return data
  }
}

function levelOf(kind: PlanKind, tab: PlanTab): { level?: number } {
  if (kind === 'summer') return {}
  return { level: kind === 'final' || tab === 'preview_plan' ? BASIC : ADVANCED }
}
