/*
 * Turns an action chosen on the listening page into a navigation, with parameters taken from the
 * state and the loaded text. The actions `study`, `write` and `word-read` share the default
 * branch. An ebook for the senior stage is the one case that ends in a toast instead of a page.
 */
import { currentBookId } from '@/core/books/currentBook'
import { DefaultTextbooks } from '@/core/books/defaultTextbooks'
import { readBookHistory } from '@/core/books/history'
import { sameId } from '@/core/books/textbook'
import { isCollection } from '@/core/learning/chapters'
import type { NavigationOptions } from '@/core/router/router'
import type { PageMove } from '@/platform/pages'
import type { ListeningAction } from './choices'
import { type ListeningContext, tell } from './context'

const PRIMARY = 1
const SENIOR = 3
const HOME = '/pages/index/index'

/** The pages behind these need to know the textbook. */
export const intoTextbook: readonly ListeningAction[] = ['study', 'write', 'word-read', 'ebook']

/** Opens the page behind an action. */
export function openAction(context: ListeningContext, action: ListeningAction): void {
  const { state: { id, group, entrance, bookId, vacation }, text: { article, book }, device } = context
  const open = (url: string, params?: NavigationOptions['params'], move: PageMove = 'navigateTo') => void device.navigate(move, { url, params })

  switch (action) {
    case 'read': {
      // "textbook-read:5" is passed on, while "textbook-listen:5" doesn't match and leaves the
      // parameter empty.
      const isReadingTask = /^(?:textbook|extra)-read:/.test(vacation)
      return open('/pkgReading/pages/newRead/index', { id, group, entrance, vacation_plan: isReadingTask ? vacation : '' })
    }
    case 'recite':
      return open('/pkgReading/pages/recite/index', { id, group, entrance })
    case 'feedback': {
      // The name in the default list goes before the one in the article; the fixed text serves
      // when neither is known.
      const book_name = DefaultTextbooks.find(known => sameId(known.book_id, bookId))?.book_name || article?.book_name || '听示范'
      return open('/pkgStudy/pages/feedback/index', { book_name, article_title: article?.title })
    }
    case 'ebook': {
      if (book?.stage_id === SENIOR) return tell(context, '暂无电子课本~')
      const openReader = (book_id: number) => open('/pkgReading/pages/textbook_reading/index', { book_id })
      // A pupil has collections and other books beside the textbook.
      return isCollection(book) ? void currentBookId().then(openReader) : openReader(bookId)
    }
    case 'morning':
      // The index is one less than the grade: grade 2 gives 1.
      return open('/pkgLiteracy/pages/mornRead/index', { classIndex: Number(readBookHistory()?.grade_id) - 1 })
    default:
      // A book that hasn't loaded has no stage and leads to the home tab as well.
      if (book?.stage_id !== PRIMARY) return open(HOME, undefined, 'switchTab')
      return open('/pkgLiteracy/pages/wordChapterList/index', { book_id: bookId, type: action === 'word-read' ? 'read' : action })
  }
}
