import { reporter } from '../services'
import { StagebookLoader, TextbookCatalog } from './catalog'

export { TextbookCatalog } from './catalog'
export { type DefaultTextbook, DefaultTextbooks } from './defaultTextbooks'
export { type BookHistoryRecord, readBookHistory, saveBookHistory } from './history'
export { useBookStore } from './store'
export { bookCoverUrl, type CatalogBook, isPositiveId, sameId, type Textbook, textbookCover, type TextbookStage } from './textbook'

export const textbookCatalog = new TextbookCatalog(StagebookLoader, reporter)
