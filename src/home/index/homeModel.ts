import { computed, reactive } from 'vue'
import { useAppStore } from '@/core/app/store'
import { DefaultTextbooks, readBookHistory, sameId, saveBookHistory, type Textbook, textbookCatalog, textbookCover, useBookStore } from '@/core/books'
import { type AppConfig, loadAppConfig } from '@/core/config/appConfig'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { useMembershipStore } from '@/core/session/stores'

export type StudyKind = 'read' | 'recite' | 'listen'

const collaborators = {
  loadAppConfig,
  knownConfig: (): AppConfig | null => useAppStore().appConfig,
  readBookHistory,
  saveBookHistory,
  queryBook: (id: Textbook['book_id']) => textbookCatalog.queryBook(id),
  navigate,
}

const isWhole = (book: Textbook | null): book is Textbook => !!book && Number(book.book_id) > 0 && Number(book.grade_id) > 0

/** The first tab: the pupil's textbook, and the ways into its lessons. */
export function createHomePage(parts = collaborators) {
  const state = reactive({ book: null as Textbook | null, pickerOpen: false })
  const user = computed(() => useMembershipStore().effectiveUser)
  let wanted: string | undefined
  let alive = true

  function apply(book: Textbook): void {
    state.book = { ...book, book_img: textbookCover(book) }
    parts.saveBookHistory(state.book)
    useBookStore().select(state.book)
  }

  /** The book of the link, else the last one, else the one that fits the configured grade and term. */
  async function chooseBook(): Promise<void> {
    const { selected } = useBookStore()
    if (selected && (!state.book || !sameId(selected.book_id, state.book.book_id))) return apply(selected)
    if (state.book) return
    const known = DefaultTextbooks.find(book => sameId(book.book_id, wanted)) ?? parts.readBookHistory()
    if (isWhole(known)) return apply(known)
    const config = await parts.loadAppConfig().catch(() => parts.knownConfig() ?? {} as AppConfig)
    if (!alive || state.book) return
    apply(DefaultTextbooks.find(book => sameId(book.term, config.term) && sameId(book.grade_id, config.grade)) ?? DefaultTextbooks[0]!)
  }

  /** Covers change with each edition; the catalog knows the latest. */
  async function refreshCover(): Promise<void> {
    const { book } = state
    if (!book) return
    const listed = await parts.queryBook(book.book_id).catch(() => null)
    if (alive && state.book === book && listed?.cover && listed.cover !== book.cover) apply({ ...book, cover: listed.cover })
  }

  return {
    state,
    user,
    load: (query) => { wanted = query.book_id },
    async show() {
      await chooseBook()
      void refreshCover()
    },
    dispose: () => { alive = false },
    selectBook(book: Textbook) {
      apply(book)
      state.pickerOpen = false
      void refreshCover()
    },
    toStudy(kind: StudyKind) {
      const { book } = state
      if (!book) return
      const { book_id, term, grade_id } = book
      void parts.navigate('navigateTo', { url: '/pkgReading/pages/list/index', params: { book_id, term, grade_id, column_id: '', textbook_study_type: kind } })
    },
  } satisfies PageModel & Record<string, unknown>
}
