import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { api, storage } from '@/core/services'
import { fetchShareDetail } from '@/core/share/details'
import { amendCopy, askUnlessAway, forgetAnswer, isCopy } from '@/core/storage/remember'
import type { MorningStatistic } from '@/home/shared/types'
import type { MorningDayPlan, MorningWeek } from './answers'

type Id = number | string

const placeOf = (userid: Id, grade_id: number) => `morning:${userid}:${grade_id}`

export class MorningReadApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  /** Without a network the ticks are those of the last visit. */
  morningPlan = async (userid: Id, grade_id: number): Promise<MorningWeek[]> =>
    await askUnlessAway(storage, placeOf(userid, grade_id), () => this.ask('/api/product/yw/morn/read/plan/query', { userid, grade_id })) ?? []

  /** Without a network a page keeps what it has of the week. */
  week = (userid: Id, grade_id: number, week: number): Promise<MorningWeek | null> =>
    amendCopy(storage, placeOf(userid, grade_id), String(week), () => this.ask('/api/product/yw/morn/read/week/plan', { userid, grade_id, week }),
      (weeks: MorningWeek[], answer) => answer ? weeks.map((other, i) => i === week - 1 ? answer : other) : weeks)

  statistic = (userid: Id, grade_id: number): Promise<MorningStatistic | null> => this.ask('/api/product/yw/morn/read/statistic', { userid, grade_id })
  mark = (userid: Id, week: number, day: number, id: number) =>
    this.ask('/api/product/yw/morn/read/mark/done', { userid: String(userid), week: String(week), day: String(day), id: String(id) })

  async reset(userid: Id, grade_id: number): Promise<void> {
    await this.ask('/api/product/yw/morn/read/plan/reset', { grade_id })
    forgetAnswer(storage, placeOf(userid, grade_id))
  }

  shareImage = async (): Promise<string> => (await fetchShareDetail(9)).image_url ?? ''

  private async ask<Path extends CallPath>(path: Path, params: object): Promise<AnswerOf<Path> | null> {
    return (await this.client.request(path, { ...params })).data
  }
}

export const morningReadApi = new MorningReadApi(api)

/** The day after the last finished one, whatever gaps lie before it. */
export function currentPlanDay(days: readonly MorningDayPlan[]): number {
  const last = days.map(({ done_count, total_count }) => done_count >= total_count).lastIndexOf(true)
  return Math.min(last + 1, days.length - 1)
}

/** The server gives the days of the week that is due. A copy also has those of others that were looked at: there it is the last one that isn't locked. */
export function currentPlanWeek(weeks: readonly MorningWeek[]): number {
  const first = weeks.findIndex(({ day_plans }) => day_plans.length)
  if (!isCopy(weeks)) return first
  return Math.max(first, weeks.map(({ day_plans }) => day_plans.some(({ articles }) => articles.some(({ disabled }) => !disabled))).lastIndexOf(true))
}
