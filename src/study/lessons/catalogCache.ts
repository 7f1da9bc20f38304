import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { askUnlessAway, rememberForAway } from '@/core/storage/remember'
import type { StorageService } from '@/core/storage/service'
import type { MaterialArticle, TextbookArticle } from './article'
import type { Catalog, ChapterCatalog } from './catalog'

type Id = number | string

/** Changes with the readings of the texts. */
declare const EDITION: string

type Kept<Answer> = Answer & { edition?: string }

const HOUR = 3_600_000
const isChapter = ({ catalogs }: ChapterCatalog) => Array.isArray(catalogs)
const isText = ({ full_text }: TextbookArticle) => Array.isArray(full_text)
const isCatalog = ({ catalogs_arr }: Catalog) => Array.isArray(catalogs_arr)

/** What lessons consist of, kept on the device for a while. */
export class CatalogCache {
  constructor(private client: Pick<ApiClient, 'request'>, private storage: Pick<StorageService, 'getCache' | 'setCache'>) {}

  get(catalogId: Id): Promise<Catalog> {
    return this.cached(`catalog_${catalogId}`, '/api/product/yw/catalog/get', { catalog_id: catalogId }, 2 * HOUR, isCatalog)
  }

  chapter(chapterId: Id): Promise<ChapterCatalog> {
    return this.cached(`article/catalog:${chapterId}`, '/api/product/yw/article/catalog/get', { chapter_id: chapterId }, 3 * HOUR, isChapter)
  }

  article(articleId: Id): Promise<ChapterCatalog> {
    return this.cached(`article/catalog:v2:${articleId}`, '/api/product/yw/article/catalog/get/v2', { article_id: articleId }, 3 * HOUR, isChapter)
  }

  /** A text outside the textbooks. */
  text(id: Id): Promise<TextbookArticle> {
    return askUnlessAway(this.storage, `text:${id}`, () => this.ask('/api/product/yw/article/item/get', { id }, isText))
  }

  /** A morning text or a tongue twister. */
  material(id: Id): Promise<MaterialArticle> {
    return askUnlessAway(this.storage, `material:${id}`, () => this.ask('/api/product/yw/material/item', { id }, isText))
  }

  /** After an update, a text from before it may no longer fit its sound. Only without a network it is better than none. */
  private cached<Path extends CallPath>(key: string, path: Path, params: Record<string, unknown>, lifetime: number, isValid: (answer: AnswerOf<Path>) => boolean): Promise<AnswerOf<Path>> {
    const load = async (): Promise<Kept<AnswerOf<Path>>> => ({ ...await this.ask(path, params, isValid), edition: EDITION })
    return rememberForAway(this.storage, key, lifetime, load, ({ edition }) => edition === EDITION)
  }

  private async ask<Path extends CallPath>(path: Path, params: Record<string, unknown>, isValid: (answer: AnswerOf<Path>) => boolean): Promise<AnswerOf<Path> & {}> {
    const { data } = await this.client.request(path, params)
    const answer = decodeResponsePayload(data)
    if (!answer || !isValid(answer)) throw new Error('课文内容加载失败')
    return answer
  }
}
