import { api, storage } from '../services'
import { LearningService } from './service'

export { type BookChapters, type BookSummary, bookSummaryKey, buildBookSummary, chaptersKey, loadBookChapters } from './chapters'
export { type LearningProgress, LearningService } from './service'
export { type ArticleStars, buildArticleStars } from './stars'
export { querySubscription } from './subscription'

export const learningService = new LearningService(api, storage)
