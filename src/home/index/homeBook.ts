import { shallowRef } from 'vue'
import { textbookCatalog } from '@/core/books'
import type { CatalogBook } from '@/core/books/answers'
import { firstBookId } from '@/core/books/currentBook'
import { type BookHistoryRecord, isUsable, readBookHistory, saveBookHistory } from '@/core/books/history'
import { sameId, textbookCover } from '@/core/books/textbook'

/** Earlier versions and links brought ids as texts. */
const normalizeBook = (book: BookHistoryRecord): BookHistoryRecord =>
  ({ ...book, book_id: Number(book.book_id), grade_id: Number(book.grade_id), term: Number(book.term), stage_id: Number(book.stage_id) || 0, book_img: textbookCover(book) })

/** The textbook on the home page: the one that is written down, for other pages and windows write there, too. */
export function createHomeBook(catalog: Pick<typeof textbookCatalog, 'queryBook' | 'findBook'> = textbookCatalog) {
  const current = shallowRef<BookHistoryRecord | null>(null)

  function show(): void {
    const written = readBookHistory()
    current.value = written && normalizeBook(written)
  }

  function write(book: BookHistoryRecord): void {
    saveBookHistory(normalizeBook(book))
    show()
  }

  /** A link names the textbook of whoever has shared it. */
  function guess(id: unknown): void {
    const known = catalog.findBook(id)
    if (known) saveBookHistory(normalizeBook({ ...known, isGuess: true }))
  }

  return {
    current,
    choose: write,
    guess,

    /** The pupil agrees with the guess, unless another window has chosen meanwhile. */
    confirm(): void {
      const { isGuess: _, ...book } = current.value!
      if (readBookHistory()?.isGuess) saveBookHistory(book)
      show()
    },

    async update(): Promise<void> {
      if (!isUsable(readBookHistory())) {
        const id = await firstBookId()
        if (!isUsable(readBookHistory())) guess(id)
      }
      show()
    },

    /** Covers change with each edition. Tells what the catalog knows of the book. */
    async refreshCover(): Promise<CatalogBook | undefined> {
      const listed = current.value && await catalog.queryBook(current.value.book_id).catch(() => undefined)
      if (!listed) return undefined
      const written = readBookHistory()
      const cover = listed.cover || undefined
      // By now another book may have been chosen, here or in another window.
      const isSame = [written, current.value].every(book => sameId(book?.book_id, listed.book_id))
      if (written && isSame && written.cover !== cover) write({ ...written, cover })
      return listed
    },
  }
}
