import { api, storage } from '@/core/services'
import { ArticleService } from './articleService'
import { CatalogCache } from './catalogCache'
import { ReadingService } from './readingService'

export const catalogCache = new CatalogCache(api, storage)
export const articleService = new ArticleService(api, catalogCache)
export const readService = new ReadingService(api, articleService, 'read')
export const reciteService = new ReadingService(api, articleService, 'recite')
