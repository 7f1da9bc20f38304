import { textbookCatalog } from '../books'
import { navigate, type NavigationResult } from '../router/router'

/** Opens the form for an error in what is on screen. `fallbackLabel` stands for a book that isn't one of the built-in textbooks. */
export const openFeedback = (bookId: unknown, articleTitle: string, fallbackLabel: string): Promise<NavigationResult> =>
  navigate('navigateTo', {
    url: '/pkgStudy/pages/feedback/index',
    params: { book_name: textbookCatalog.findBook(bookId)?.book_name || fallbackLabel, article_title: articleTitle },
  })
