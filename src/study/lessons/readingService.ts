import type { ApiClient } from '@/core/api/client'
import type { Outbox } from '../outbox/outbox'
import { PLAN_DONE } from '../outbox/paths'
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

/** What reading and reciting ask the server. */
export class ReadingService {
  constructor(
    private client: Pick<ApiClient, 'request'>,
    private articles: Pick<ArticleService, 'article'>,
    private outbox: Pick<Outbox, 'leave'>,
  ) {}

  async article(id: number, group: string): Promise<NormalizedArticle> {
    return normalizeArticle(await this.articles.article(id, group))
  }

  /** The paragraphs that a teacher chose for a homework. */
  async sections(homeworkId: Id): Promise<{ sections: number[], config?: HomeworkConfig }> {
    const data = await this.post<{ sections?: unknown, config?: HomeworkConfig } | null>('/api/teach/homework/sections', { homework_id: homeworkId })
    return { sections: uniquePositiveIds(data?.sections), config: data?.config }
  }

  /** Completes a task of the summer camp. */
  summer(params: { plan_id: Id, record_id: Id, score: number }): Promise<unknown> {
    return this.outbox.leave(PLAN_DONE, params)
  }

  private async post<Data>(path: string, params: object): Promise<Data> {
    return (await this.client.request<Data>(path, { ...params })).data
  }
}
