/*
 * Asks the server for a pupil's study report of one day and turns the refusal for a day without
 * one into null.
 */
import type { ApiClient } from '@/core/api/client'
import { ApiError } from '@/core/api/errors'
import { api } from '@/core/services'
import type { ReportAnswer } from './answers'

export type Id = number | string

/**
 * The code alone isn't enough: an unknown interface is refused with 404 too, and that has to stay
 * an error.
 */
const isMissing = (error: unknown): boolean => error instanceof ApiError && error.code === 404 && error.message === '未找到报告'

export class StudyReportApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  /** Null when there is no report for the day. */
  async query(userid: Id, date: string, share_key?: string): Promise<ReportAnswer | null> {
    try {
      return (await this.client.request('/api/product/yw/study/report/query', { userid, date, share_key })).data
    }
    catch (error) {
      if (isMissing(error)) return null
      throw error
    }
  }
}

export const studyReportApi = new StudyReportApi(api)
