import { textbookCatalog } from '@/core/books'
import { readBookHistory } from '@/core/books/history'
import { loadAppConfig } from '@/core/config/appConfig'

/** The book of pages that were opened without one: the pupil's own, else the one that pupils begin with. */
export async function resolveDocBook(): Promise<number> {
  const { book_id } = readBookHistory() ?? {}
  if (book_id) return Number(book_id)
  const { grade, term } = await loadAppConfig()
  return textbookCatalog.getDefaultBook(Number(grade), Number(term)).book_id
}
