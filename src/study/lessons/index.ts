/*
 * Builds the lessons' shared services once; their order matters, since articleService needs
 * catalogCache and readService needs articleService.
 */
import { api, storage } from '@/core/services'
import { outbox } from '../outbox'
import { ArticleService } from './articleService'
import { CatalogCache } from './catalogCache'
import { ReadingService } from './readingService'

export const catalogCache = new CatalogCache(api, storage)
export const articleService = new ArticleService(api, catalogCache, outbox)
export const readService = new ReadingService(api, articleService, outbox)
