import { sameId } from '@/core/books/textbook'
import { storage } from '@/core/services'

export const READER_SPEEDS = ['0.5', '0.75', '1.0', '1.25', '1.5', '2.0'] as const
export type ReaderSpeed = typeof READER_SPEEDS[number]

const KEY = 'ebook_setting'

/** One for each device: how the pupil likes to hear, and the place last read. */
interface ReaderSettings {
  book_id: number
  speed: ReaderSpeed
  isShowClick: boolean
  articleIndex: number
  cArticleIndex: number | null
  /** The place among the book's pages. */
  currentSwiper: number
}

export const isSpeed = (value: unknown): value is ReaderSpeed => READER_SPEEDS.includes(value as ReaderSpeed)

export const asPlace = (value: unknown): number => Math.max(0, Math.trunc(Number(value)) || 0)

const read = () => storage.getRaw<Partial<ReaderSettings>>(KEY)

export function readPreferences(): { speed: ReaderSpeed, clickAreas: boolean } {
  const stored = read()
  return { speed: isSpeed(stored?.speed) ? stored.speed : '1.0', clickAreas: !!stored?.isShowClick }
}

/** Where this book was left; any other begins at its first page. */
export function readPlace(bookId: number): number {
  const stored = read()
  return stored && sameId(stored.book_id, bookId) ? asPlace(stored.currentSwiper) : 0
}

export const saveSettings = (settings: ReaderSettings): void => storage.setRaw(KEY, settings)
