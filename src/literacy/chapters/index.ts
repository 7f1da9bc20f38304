import { textbookCatalog } from '@/core/books'
import { loadAppConfig } from '@/core/config/appConfig'
import { learningService } from '@/core/learning'
import { WordChapterApi } from './wordChapterClient'

export const wordChapterApi = new WordChapterApi()

/** The textbooks of the pages about words. */
export const wordBookSource = {
  book: (id: number) => learningService.book(id),
  stages: () => textbookCatalog.query(),
  /** Where nobody has chosen a book yet. */
  async defaultBook(): Promise<number> {
    const { grade, term } = await loadAppConfig()
    return textbookCatalog.getDefaultBook(Number(grade), Number(term)).book_id
  },
}
