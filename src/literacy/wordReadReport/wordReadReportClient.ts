/*
 * Fetches a reading report from either of two endpoints, one for ordinary records and one for
 * homework, and gives both the same shape. An answer without its list of words is an error, not an
 * empty report.
 */
import type { ApiClient } from '@/core/api/client'
import { fetchUsersInfo } from '@/core/profile/lookups'
import { soundAddress } from '@/study/audio/soundAddress'
import type { WordReadReportRecord } from './answers'

type Id = number | string

const MISSING = '报告数据缺失'

/** Fetches what was stored of words that somebody read aloud. */
export class WordReadReportClient {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async detail(record_id: string): Promise<WordReadReportRecord> {
    const { data } = await this.client.request('/api/product/yw/word/read/record/detail', { record_id })
    // An empty list passes; only a missing or malformed one is refused.
    if (!Array.isArray(data?.words)) throw new Error(MISSING)
    return data
  }

  async homework(record_id: string): Promise<WordReadReportRecord> {
    const { data } = await this.client.request('/api/teach/homework/record/item', { record_id })
    if (!Array.isArray(data?.sections)) throw new Error(MISSING)
    // Homework names its fields differently. A word whose `overall` is missing or not a number
    // scores 0, so it still counts as read, but not as passed.
    return {
      userid: data.product_user_id,
      catalog_id: '',
      article_id: data.chapter_id,
      title: data.chapter_title ?? '',
      score: data.score,
      words: data.sections.map(({ id, refText, py, overall, audio, read_audio }) =>
        ({ id, refText, py, score: Number(overall) || 0, audio: soundAddress(audio), read_audio: soundAddress(read_audio) })),
    }
  }

  user = (userid: Id) => fetchUsersInfo(this.client, userid)
}
