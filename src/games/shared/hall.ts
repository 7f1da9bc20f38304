import { textbookCatalog } from '@/core/books'
import { readBookHistory } from '@/core/books/history'
import { sameId } from '@/core/books/textbook'

/** From here a pupil starts every game. */
export const GAME_HALL = '/pkgLiteracy/pages/gameHall/index'

/**
 * What goes along on each way to the hall: the textbook that was played with, else the pupil's own. On a device that a card has
 * opened there may be neither: then it is the one to begin with, as most games need one.
 */
export function hallBook(played: { book_id?: number | string, grade_id?: string, term?: string } = {}) {
  const own = readBookHistory()
  const book_id = (Number(played.book_id) ? played.book_id : own?.book_id) || textbookCatalog.getDefaultBook(played.grade_id, played.term).book_id
  const book = sameId(own?.book_id, book_id) ? own : textbookCatalog.findBook(book_id)
  return { book_id, grade_id: played.grade_id || (book?.grade_id ?? ''), term: played.term || (book?.term ?? '') }
}
