/*
 * Wraps an API client and turns each call into a POST-like exchange of one path plus parameters,
 * handing back the useful part of the answer. The queries strip the envelope and return `data`,
 * while `like` passes on the whole response. Nothing is caught here, so a rejected request reaches
 * the caller.
 */
import type { ApiClient } from '@/core/api/client'
import type { ApiResponse } from '@/core/api/errors'
import type { ReadReport, ReciteReport } from './records'

type Id = number | string
type Params = Record<string, unknown>

export interface ReportQuery extends Params { record_id: Id, from_user_id: Id }

const LIKES_PER_PAGE = 10

/** Reports, likes and leaderboards of readings and recitations. */
export class ReadingApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async likes(userid: Id, page: number) {
    // `page` comes from the caller and the size is fixed, so one call yields a single page of
    // likes.
    const { data } = await this.client.request('/api/product/yw/like/list', { page, size: LIKES_PER_PAGE, userid })
    // An answer without data or without a list becomes an empty array, so callers can iterate
    // without a check.
    return data?.list ?? []
  }

  async rank(params: Params) {
    return (await this.client.request('/api/product/yw/read/rank', params)).data
  }

  async readReport(params: ReportQuery): Promise<ReadReport | null> {
    return (await this.client.request('/api/product/yw/read/record/query', { ...params })).data
  }

  async reciteReport(params: ReportQuery): Promise<ReciteReport | null> {
    return (await this.client.request('/api/product/yw/recite/record/query', { ...params })).data
  }

  /** `from` tells the kind of record. */
  like(params: { userid: Id, record_id: Id, from: string }): Promise<ApiResponse> {
    return this.client.request('/api/product/yw/like/store', params)
  }
}
