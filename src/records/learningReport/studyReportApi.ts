import type { ApiClient } from '@/core/api/client'
import { ApiError } from '@/core/api/errors'
import { api } from '@/core/services'

export type Id = number | string

/** A reading that the report tells of. */
export interface ReportedReading { audio_url?: string, score?: number, fluency?: number, accuracy?: number, completion?: number, tips?: string }

/** Milliseconds of a day written like "2026-03-05". */
export interface DayDuration { date: string, duration: number }

/** What the server found out about a pupil's recent studies. Each part may be missing. */
export interface StudyReport {
  ability?: Partial<Record<string, number>>
  study_data?: Partial<Record<string, number>>
  excellent?: { audio_url?: string, tips?: string }
  bad_record?: { chapter_name?: string, myself?: ReportedReading, other?: ReportedReading }
  weekday_durations?: { vip_durations?: DayDuration[], self_durations?: DayDuration[], tips?: string }
  study_durations?: { read_ms?: number, recite_ms?: number, listen_ms?: number, tips?: string }
  is_latest?: number
}

interface ReportAnswer {
  report_data?: StudyReport | null
  date_at?: string
  /** Goes along when the report is shared, and lets others see it. */
  share_key?: string
}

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
