import { shallowReactive } from 'vue'
import { textbookCatalog } from '@/core/books'
import { firstBookId } from '@/core/books/currentBook'
import { readBookHistory, saveBookHistory } from '@/core/books/history'
import { bookCoverUrl, sameId, type Textbook } from '@/core/books/textbook'
import { loadAppConfig } from '@/core/config/appConfig'
import { learningService } from '@/core/learning'
import type { BookChapters, ChapterItem } from '@/core/learning/chapterItem'
import { isCollection } from '@/core/learning/chapters'
import type { ArticleStars } from '@/core/learning/stars'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { expectedUser } from '@/core/session/currentUser'
import { showToast } from '@/platform/dialogs'
import { idle } from '@/platform/idle'
import { canOpen, routeOf } from './chapter'
import { createChapterStars } from './chapterStars'

const collaborators = { learning: learningService, catalog: textbookCatalog, loadAppConfig, readBookHistory, saveBookHistory, navigate, showToast, idle }

/** 0 for everything that isn't a number. */
const numberOf = (value: unknown): number => Number(value) || 0

/** The chapters of a textbook with the pupil's stars. */
export function createChapterList({ learning, catalog, navigate, showToast, ...parts }: typeof collaborators = collaborators) {
  const state = shallowReactive({
    book: null as BookChapters | null,
    bookId: 0,
    grade: 0,
    term: 0,
    /** "listen", "read" or "recite": what the pupil came to do. */
    studyType: '',
    /** Element of the entry to begin with. */
    column: '',
    /** Null while nobody knows them: dark stars look as if all were gone. */
    stars: null as ArticleStars | null,
    picker: false,
    rule: false,
    confirmation: false,
    loading: false,
    resetting: false,
    failure: '',
  })
  // Chapters are the same for everybody, so they may arrive before it is known who is signed in.
  const session = new PageSession(() => null)
  let preparation: Promise<unknown> | undefined

  const isIdle = () => session.visible && !state.loading && !state.resetting
  const stars = createChapterStars({ state, session, user: expectedUser, learning, showToast })

  async function chooseBookId(): Promise<number> {
    const known = state.bookId || numberOf(parts.readBookHistory()?.book_id)
    if (known > 0) return known
    return firstBookId(parts.loadAppConfig)
  }

  function apply(book: BookChapters, id: number, picked?: Textbook): void {
    const listed = catalog.findBook(id)
    Object.assign(state, {
      book,
      bookId: book.book_id || id,
      grade: numberOf(picked ? picked.grade_id : state.grade || book.grade_id || listed?.grade_id),
      term: numberOf(picked ? picked.term : state.term || book.term || listed?.term),
      stars: null,
      picker: false,
    })
  }

  /** Shows the picked book, else the one that the pupil is in. Until it has arrived everything stays as it is. */
  const refresh = (picked?: Textbook) => loadPage(state, session, async (isWanted) => {
    const id = numberOf(picked?.book_id) || await chooseBookId()
    const book = await learning.book(id)
    if (!isWanted()) return
    apply(book, id, picked)
    if (picked) remember()
  }, '加载失败')

  function remember(isGuess?: boolean): void {
    const { book, bookId, grade, term } = state
    if (isCollection(book)) return
    parts.saveBookHistory({ book_id: bookId, book_img: bookCoverUrl(bookId), book_name: book?.book_name, term, stage_id: book?.stage_id, grade_id: grade, isGuess })
  }

  return {
    state,

    load(query: Record<string, string>) {
      Object.assign(state, {
        bookId: numberOf(query.book_id),
        grade: numberOf(query.grade_id),
        term: numberOf(query.term),
        studyType: query.textbook_study_type ?? '',
        column: query.column_id ? `col-${query.column_id}` : '',
      })
    },

    prepare() {
      session.show()
      if (!state.book) preparation = refresh()
    },

    async show() {
      session.show()
      const view = session.capture()
      await preparation
      // After a lock the next showing loads: it couldn't while this one does, and would go without stars.
      if (!session.valid(view)) return
      if (!state.book) await refresh()
      if (!state.book || !session.valid(view)) return
      // The chapters stand first.
      await parts.idle()
      await stars.refresh()
    },

    hide() {
      session.hide()
      Object.assign(state, { picker: false, rule: false, confirmation: false })
    },

    dispose: () => session.dispose(),

    identityChanged() {
      state.stars = null
      void stars.refresh()
    },

    togglePicker() {
      if (session.visible) state.picker = !state.picker
    },

    async select(book: Textbook) {
      if (!isIdle()) return
      Object.assign(state, { picker: false, column: '' })
      await refresh(book)
      await stars.refresh()
    },

    open(chapter: ChapterItem) {
      if (!session.visible || state.loading || !state.book || !canOpen(chapter)) return
      // Whoever reads on in a textbook has not chosen it by that, nor one that a friend's link has opened.
      if (!sameId(parts.readBookHistory()?.book_id, state.bookId)) remember(true)
      void navigate('navigateTo', routeOf(chapter, state.bookId, state.studyType))
    },

    async reset() {
      if (isIdle()) await stars.reset()
    },
  } satisfies PageModel & Record<string, unknown>
}
