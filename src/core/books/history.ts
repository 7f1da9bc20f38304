import { auth, storage } from '../services'
import { pupilStore } from '../session/pupilStore'
import type { Textbook } from './textbook'

/** The pupil's current textbook. Those who write it know different fields of it. */
export type BookHistoryRecord = Textbook & {
  /** Nobody has chosen it for this pupil. A choice has no such field. */
  isGuess?: boolean
}

const KEY = 'book-history'

function write(book: BookHistoryRecord): void {
  // Whoever is new on this device begins with the textbook that was used last.
  storage.setRaw(KEY, { ...book, isGuess: true })
  // Written last, because a guest's own place is the same one.
  pupilStore.setRaw(KEY, book)
}

/** Null as long as no textbook is known. */
export function readBookHistory(): BookHistoryRecord | null {
  const own = pupilStore.getRaw<BookHistoryRecord>(KEY)
  const common = storage.getRaw<BookHistoryRecord>(KEY)
  if (!common || !auth.storedUser) return own
  // What a guest has chosen is the choice of whoever signs in next, if they are new here. To everybody else it is a guess.
  if (!own) pupilStore.setRaw(KEY, common)
  if (!common.isGuess) storage.setRaw(KEY, { ...common, isGuess: true })
  return own ?? common
}

/** Without a grade it counts as none. */
export const isUsable = (book: BookHistoryRecord | null): boolean => Number(book?.book_id) > 0 && Number(book?.grade_id) > 0

export const isChosen = (book: BookHistoryRecord | null): boolean => isUsable(book) && !book?.isGuess

/** A guess never takes the place of a choice, wherever it comes from: friends' cards and lists name their own textbook. */
export function saveBookHistory(book: BookHistoryRecord): void {
  if (!book.isGuess || !isChosen(readBookHistory())) write(book)
}
