import { storage } from '@/core/services'

export const READER_SPEEDS = ['0.5', '0.75', '1.0', '1.25', '1.5', '2.0'] as const
export type ReaderSpeed = typeof READER_SPEEDS[number]

const KEY = 'ebook_setting'

/** One for each device: how the pupil likes to hear, and the book last read. */
interface ReaderSettings {
  book_id: number
  speed: ReaderSpeed
  isShowClick: boolean
  articleIndex: number
  cArticleIndex: number | null
  /** The place among the book's pages. */
  currentSwiper: number
}

interface StoredSettings extends ReaderSettings {
  /** The same for every book that was read on this device, as brothers and sisters share it. Versions until December 2026 knew only the last one. */
  places: Record<string, number>
}

export const isSpeed = (value: unknown): value is ReaderSpeed => READER_SPEEDS.includes(value as ReaderSpeed)

export const asPlace = (value: unknown): number => Math.max(0, Math.trunc(Number(value)) || 0)

const read = () => storage.getRaw<Partial<StoredSettings>>(KEY)

function readPlaces(): Record<string, unknown> {
  const { book_id = 0, currentSwiper, places } = read() ?? {}
  return { [book_id]: currentSwiper, ...places }
}

export function readPreferences(): { speed: ReaderSpeed, clickAreas: boolean } {
  const stored = read()
  return { speed: isSpeed(stored?.speed) ? stored.speed : '1.0', clickAreas: !!stored?.isShowClick }
}

/** Where this book was left; one that is new begins at its first page. */
export const readPlace = (bookId: number): number => asPlace(readPlaces()[bookId])

const placesHere = new Map<number, number>()

/** Where this window has left the book. Whoever compares two pages of it in two tabs has two places. */
export const placeHere = (bookId: number): number | undefined => placesHere.get(bookId)

export function saveSettings(settings: ReaderSettings): void {
  placesHere.set(settings.book_id, settings.currentSwiper)
  storage.setRaw(KEY, { ...settings, places: { ...readPlaces(), [settings.book_id]: settings.currentSwiper } })
}
