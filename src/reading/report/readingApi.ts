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

  async likes<Row = unknown>(userid: Id, page: number): Promise<Row[]> {
    const { data } = await this.client.request<{ list?: Row[] } | null>('/api/product/yw/like/list', { page, size: LIKES_PER_PAGE, userid })
    return data?.list ?? []
  }

  async rank<Board = unknown>(params: Params): Promise<Board> {
    return (await this.client.request<Board>('/api/product/yw/read/rank', params)).data
  }

  async readReport(params: ReportQuery): Promise<ReadReport | null> {
    return (await this.client.request<ReadReport | null>('/api/product/yw/read/record/query', { ...params })).data
  }

  async reciteReport(params: ReportQuery): Promise<ReciteReport | null> {
    return (await this.client.request<ReciteReport | null>('/api/product/yw/recite/record/query', { ...params })).data
  }

  /** `from` tells the kind of record. */
  like(params: { userid: Id, record_id: Id, from: string }): Promise<ApiResponse> {
    return this.client.request('/api/product/yw/like/store', params)
  }
}
