/*
 * Fetches a game's record, the explanations of its words and its homework score, and stores its
 * words as a group. Answers without the needed data become errors with a text for the pupil, so
 * callers needn't check for them.
 */
import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { decodeResponsePayload } from '@/core/api/payload'
import { api } from '@/core/services'
import type { WordItem } from '@/literacy/words/wordItem'
import { storeWordGroup } from '@/literacy/words/wordsApi'
import type { EliminationRecordDetail, Id } from '../answers'

/** What the report of a game asks. */
export class EliminationReportClient {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  async record(id: Id): Promise<EliminationRecordDetail> {
    const { data } = await this.client.request('/api/product/yw/game/xxl/detail', { id })
    if (!data) throw new DeadEnd('报告不存在')
    // A record without words gets an empty list, so callers can go through it directly.
    return { ...data, word_detail: data.word_detail ?? [] }
  }

  async analysis(word_ids: readonly Id[]): Promise<WordItem[]> {
    const { data } = await this.client.request('/api/product/yw/words/get/by/id', { word_ids })
    if (!data) throw new Error('错字解析暂不可用')
    return decodeResponsePayload(data).words ?? []
  }

  /** The share of right words in per cent, as the homework counts it. */
  async homework(record_id: Id): Promise<number> {
    const { data } = await this.client.request('/api/teach/homework/record/item', { record_id })
    // `Number(null)` would be 0 and pass for a real score, so a missing one becomes NaN and is
    // refused. A true 0 gets through.
    const score = Number(data?.score ?? NaN)
    if (!Number.isFinite(score)) throw new Error('作业报告不存在')
    return score
  }

  async group(ids: readonly Id[]): Promise<string> {
    // Refused before any request is made.
    if (!ids.length) throw new Error('挑战字词为空')
    const id = await storeWordGroup(ids, this.client)
    if (!id) throw new Error('生成挑战失败，请重试')
    return String(id)
  }
}
