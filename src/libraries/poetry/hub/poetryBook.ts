import { textbookCatalog } from '@/core/books'
import { readBookHistory } from '@/core/books/history'
import { loadAppConfig } from '@/core/config/appConfig'

/** The pupil's own textbook, else the one that is taught at this time of the year. */
export async function resolvePoetryBook(): Promise<number> {
  const chosen = Number(readBookHistory()?.book_id)
  if (chosen) return chosen
  const { grade, term } = await loadAppConfig()
  return textbookCatalog.getDefaultBook(Number(grade), Number(term)).book_id
}
