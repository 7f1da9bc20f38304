import { textbookCatalog } from '@/core/books'
import { firstBookId } from '@/core/books/currentBook'
import { learningService } from '@/core/learning'
import { WordChapterApi } from './wordChapterClient'

export const wordChapterApi = new WordChapterApi()

/** The textbooks of the pages about words. */
export const wordBookSource = {
  book: (id: number) => learningService.book(id),
  stages: () => textbookCatalog.query(),
  /** Where nobody has chosen a book yet. */
  defaultBook: firstBookId,
}
