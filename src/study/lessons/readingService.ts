import type { ApiClient } from '@/core/api/client'
import type { Delivery, Outbox, WaitingPage } from '../outbox/outbox'
import { ANSWER_CHALLENGE, PLAN_DONE, REVIEW_DAY_DONE, STORE_READING } from '../outbox/paths'
import { type NormalizedArticle, normalizeArticle } from './article'
import type { ArticleService } from './articleService'
import { uniquePositiveIds } from './ids'

type Id = number | string

/** How a teacher set the homework. */
export interface HomeworkConfig {
  /** Which hints a recitation shows. */
  recite_mode?: number | string
  [setting: string]: unknown
}

/** The record that a stored section belongs to; all sections of one reading share it. */
export interface StoredReading { record_id: number, score: number, duration: number }

/** What reading and reciting ask the server. */
export class ReadingService {
  constructor(
    private client: Pick<ApiClient, 'request'>,
    private articles: Pick<ArticleService, 'article'>,
    private outbox: Pick<Outbox, 'send' | 'leave'>,
    private mode: 'read' | 'recite' = 'read',
  ) {}

  async article(id: number, group: string): Promise<NormalizedArticle> {
    return normalizeArticle(await this.articles.article(id, group))
  }

  /** The paragraphs that a teacher chose for a homework. */
  async sections(homeworkId: Id): Promise<{ sections: number[], config?: HomeworkConfig }> {
    const data = await this.post<{ sections?: unknown, config?: HomeworkConfig } | null>('/api/teach/homework/sections', { homework_id: homeworkId })
    return { sections: uniquePositiveIds(data?.sections), config: data?.config }
  }

  /** Takes one assessed section, and what waits for its record. */
  store(payload: object, delivery?: Delivery): Promise<StoredReading | null> {
    return this.outbox.send(this.mode === 'read' ? STORE_READING : '/api/product/yw/recite/record/store', payload, delivery)
  }

  /** Answers another reader's challenge with an own record. */
  pk(params: { challenger_record_id: Id, sharer_record_id: Id, record_type: string }, page?: WaitingPage): Promise<{ pk_id?: Id } | null> {
    return this.outbox.send(ANSWER_CHALLENGE, params, { page })
  }

  /** Completes a task of the summer camp. */
  summer(params: { plan_id: Id, record_id: Id, score: number }): Promise<unknown> {
    return this.outbox.leave(PLAN_DONE, params)
  }

  statistic(userid: Id): Promise<unknown> {
    return this.outbox.leave('/api/product/user/statistic', { userid, [`${this.mode}_count`]: 1 })
  }

  /** Completes a day of the plan for going over texts that are known by heart. */
  recitePlan(params: { book_id: Id, day: Id, article_id: Id, score: number, record_id: Id }): Promise<unknown> {
    return this.outbox.send(REVIEW_DAY_DONE, params)
  }

  private async post<Data>(path: string, params: object): Promise<Data> {
    return (await this.client.request<Data>(path, { ...params })).data
  }
}
