import { storage } from '../services'
import { choices } from '../session/pupilStore'
import type { Textbook } from './textbook'

/** The pupil's current textbook. Those who write it know different fields of it. */
export type BookHistoryRecord = Textbook

const KEY = 'book-history'

/** Null as long as no textbook has been chosen. */
export const readBookHistory = (): BookHistoryRecord | null => choices.getRaw<BookHistoryRecord>(KEY)

export function saveBookHistory(book: BookHistoryRecord): void {
  choices.setRaw(KEY, book)
  // Whoever is new on this device begins with the textbook that was used last.
  storage.setRaw(KEY, book)
}
