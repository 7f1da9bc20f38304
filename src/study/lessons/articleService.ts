import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { createSharedLoads } from '@/core/api/sharedLoads'
import { avatarOrDefault } from '@/core/profile/avatar'
import type { UserRecord } from '@/core/session/user'
import type { Outbox } from '../outbox/outbox'
import { COUNT_STUDY, STORE_LISTENING } from '../outbox/paths'
import type { TextbookArticle } from './article'
import { articleOf } from './catalog'
import type { CatalogCache } from './catalogCache'
import type { ReadingRankRow } from './rankRow'

type Id = number | string

const TOP = 10

/** One text, with all that is known and counted about it. */
export class ArticleService {
  private share = createSharedLoads()

  constructor(
    private client: Pick<ApiClient, 'request'>,
    private catalogs: Pick<CatalogCache, 'chapter' | 'text'>,
    private outbox: Pick<Outbox, 'leave'>,
  ) {}

  /** In the group "textbook" the id is a chapter's. */
  async article(id: number, group: string): Promise<TextbookArticle> {
    if (!Number.isSafeInteger(id) || id <= 0) throw new DeadEnd('课文链接无效，请返回重新选择')
    return this.share(`${group}:${id}`, async () => {
      const article = group === 'textbook' ? await this.ofChapter(id) : await this.catalogs.text(id)
      if (!Array.isArray(article?.full_text)) throw new Error('课文内容加载失败')
      return article
    })
  }

  async ranks(articleId: Id, userid?: Id): Promise<ReadingRankRow[]> {
    const { data } = await this.client.request('/api/product/yw/read/rank', { article_id: articleId, from: 'textbook', level: 3, userid })
    return (data?.list ?? []).slice(0, TOP).map(row => ({ ...row, avatar: avatarOrDefault(row.avatar) }))
  }

  async video(articleId: Id): Promise<{ video_url?: string } | null> {
    return (await this.client.request('/api/product/yw/article/video/url', { article_id: articleId })).data
  }

  /** The pupil has listened to the text. */
  async record({ id, title }: Pick<TextbookArticle, 'id' | 'title'>, bookId: Id, { userid, nickname, name }: UserRecord): Promise<void> {
    const entry = { userid, username: nickname || name, action: 'listen', book_id: bookId, article_id: id, title }
    // The counter counts even if the study record could not be kept, and both at once: the app may be closed before one is answered.
    await Promise.all([this.outbox.leave(STORE_LISTENING, entry).catch(() => {}), this.statistic(userid, { listen_count: 1 })])
  }

  /** Adds to the pupil's counters, also if somebody else has signed in meanwhile. */
  async statistic(userid: UserRecord['userid'], counters: Record<string, number>): Promise<void> {
    await this.outbox.leave(COUNT_STUDY, { userid, ...counters }, { userid })
  }

  private async ofChapter(id: number): Promise<TextbookArticle | undefined> {
    return articleOf((await this.catalogs.chapter(id)).catalogs)
  }
}
