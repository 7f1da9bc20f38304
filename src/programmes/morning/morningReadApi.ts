import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { api, storage } from '@/core/services'
import { fetchShareDetail } from '@/core/share/details'
import { askUnlessAway } from '@/core/storage/remember'
import type { MorningStatistic } from '@/home/shared/types'
import type { MorningDayPlan, MorningWeek } from './answers'

type Id = number | string

export class MorningReadApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  /** Without a network the ticks are those of the last visit. */
  morningPlan = async (userid: Id, grade_id: number): Promise<MorningWeek[]> =>
    await askUnlessAway(storage, `morning:${userid}:${grade_id}`, () => this.ask('/api/product/yw/morn/read/plan/query', { userid, grade_id })) ?? []

  week = (userid: Id, grade_id: number, week: number): Promise<MorningWeek | null> =>
    askUnlessAway(storage, `morning:${userid}:${grade_id}:${week}`, () => this.ask('/api/product/yw/morn/read/week/plan', { userid, grade_id, week }))

  statistic = (userid: Id, grade_id: number): Promise<MorningStatistic | null> => this.ask('/api/product/yw/morn/read/statistic', { userid, grade_id })
  mark = (userid: Id, week: number, day: number, id: number) =>
    this.ask('/api/product/yw/morn/read/mark/done', { userid: String(userid), week: String(week), day: String(day), id: String(id) })

  reset = (grade_id: number) => this.ask('/api/product/yw/morn/read/plan/reset', { grade_id })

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
