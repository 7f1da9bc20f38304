import type { ApiClient } from '@/core/api/client'
import { fetchHomeworkSections } from '../classes/homeworkSections'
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
  async sections(homeworkId: Id, memberId?: string): Promise<{ sections: number[], config?: HomeworkConfig }> {
    const { sections, config } = await fetchHomeworkSections(this.client, homeworkId, memberId)
    return { sections: uniquePositiveIds(sections), config }
  }

  /** Completes a task of the summer camp. */
  summer(params: { plan_id: Id, record_id: Id, score: number }): Promise<unknown> {
    return this.outbox.leave(PLAN_DONE, params)
  }
}
