import { storage } from '../services'
import type { Textbook } from './textbook'

/** The current textbook. Those who write it know different fields of it. */
export type BookHistoryRecord = Textbook

const KEY = 'book-history'

/** Null as long as no textbook has been chosen. */
export const readBookHistory = (): BookHistoryRecord | null => storage.getRaw<BookHistoryRecord>(KEY)

export const saveBookHistory = (book: BookHistoryRecord): void => storage.setRaw(KEY, book)
