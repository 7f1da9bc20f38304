/*
 * Names the kinds of error a pupil can report and sends a finished record to the server; a failed
 * request rejects to the caller.
 */
import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'

export const FeedbackTypes = [
  { value: 1, text: '拼音错误' },
  { value: 2, text: '课文文字错误' },
  { value: 3, text: '朗读音频错误' },
  { value: 4, text: '生字错误' },
  { value: 5, text: '其他错误' },
] as const

export interface FeedbackRecord {
  book_name: string
  article_title: string
  /** One of the `FeedbackTypes`. */
  type: number
  image_urls: string[]
  description: string
}

export class FeedbackApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  async submit(record: FeedbackRecord): Promise<void> {
    // The list of addresses is copied, so the request doesn't share an array with the form that
    // goes on living.
    await this.client.request('/api/product/feedback', { ...record, image_urls: [...record.image_urls] })
  }
}
