/*
 * Asks the server for a pupil's contest results, page by page, and for the days of taking part.
 * Both calls need a grade, and both turn a missing answer into empty values, so callers can read a
 * list without checking it. A failed request is passed on to the caller.
 */
import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'
import type { ContestResult, ContestSummary } from './answers'

export type Id = number | string

const RESULTS_PER_PAGE = 5
export const BEFORE_ALL = '2025-01-01'

class ChallengeRecordsApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async list(userid: Id, grade_id: number, page: number): Promise<{ list: ContestResult[], summary: ContestSummary }> {
    const { data } = await this.client.request('/api/product/yw/poem/challenge/records', { userid, grade_id, page, size: RESULTS_PER_PAGE })
    return { list: data?.list ?? [], summary: data?.summary ?? {} }
  }

  /** The days on which the pupil took part. */
  async dates(userid: Id, grade_id: number, end_date: string): Promise<string[]> {
    const { data } = await this.client.request('/api/product/yw/poem/challenge/record/dates', { userid, grade_id, start_date: BEFORE_ALL, end_date })
    return data?.list ?? []
  }
}

export const challengeRecordsApi = new ChallengeRecordsApi(api)
