import { api, storage } from '@/core/services'
import { ArticleService } from './articleService'
import { CatalogCache } from './catalogCache'
import { PlanCompletion, PlanDoneApi } from './planCompletion'
import { ReadingService } from './readingService'
import { TeachApi } from './teachApi'
import { WordsApi } from './wordsApi'

export { type ArticleCatalogEntry, normalizeArticle, type PinyinExercise, type ReaderEntry, type ReadingLevel, type TextbookArticle } from './article'
export { ArticleService, type ReadingRankRow } from './articleService'
export { type Catalog, CatalogCache, type CatalogEntry, type ChapterCatalog } from './catalogCache'
export { uniquePositiveIds } from './ids'
export { joinAuditRoute } from './joinAudit'
export { assessmentDurationMs, scoreStars } from './limits'
export { oneSpaced, type PracticeParagraph, practiceParagraphs, tokenizeArticle } from './paragraphs'
export { PlanCompletion, PlanDoneApi } from './planCompletion'
export { type HomeworkConfig, ReadingService, type StoredReading } from './readingService'
export { buildReadRecord, type ReadingRecordContext, type ReadRecordPayload } from './readRecord'
export { type AssessmentSection, buildAssessmentSections } from './sections'
export { TeachApi } from './teachApi'
export type * from './teachRecords'
export { storeWordGroup, WordsApi } from './wordsApi'

export const catalogCache = new CatalogCache(api, storage)
export const articleService = new ArticleService(api, catalogCache)
export const readService = new ReadingService(api, articleService, 'read')
export const reciteService = new ReadingService(api, articleService, 'recite')
export const planCompletion = new PlanCompletion(new PlanDoneApi(api), storage)
export const teachApi = new TeachApi(api)
export const wordsApi = new WordsApi(api)
