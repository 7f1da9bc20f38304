import { computed, shallowReactive } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { sameId } from '@/core/books/textbook'
import type { CatalogBook, TextbookStage } from '@/core/books/answers'
import type { BookChapters } from '@/core/learning/chapterItem'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { ReadingImages } from '@/reading/images'
import { wordBookSource, wordChapterApi } from '.'
import type { WordStars, WordUnit } from './answers'

const PAGE = '/pkgLiteracy/pages/wordChapterList/index'
const DAY = 86_400_000
const MOST_SHOWN = 7

interface Parts {
  user?: () => Pick<UserRecord, 'userid'> | null
  api?: Pick<typeof wordChapterApi, 'chapters' | 'stars'>
  source?: typeof wordBookSource
}

/** Where a tap on a lesson leads, by what the pupil came to do. */
function practiceOf(type: string, catalog_id: number | string, chapter: number): { url: string, params: QueryValues } {
  const page = (name: string, params: QueryValues = {}) => ({ url: `/pkgLiteracy/pages/${name}/index`, params: { catalog_id, ...params } })
  if (type === 'write') return page('wordSelect', { study_type: 'online_write' })
  if (type === 'read') return page('wordSelect', { study_type: 'read' })
  if (type === 'xxl') return page('wordXxl', { chapter })
  return page(type === 'study' ? 'newWord' : 'wordList')
}

const preview = ({ children = [], ...unit }: WordUnit) => ({
  ...unit,
  children: children.map((catalog) => {
    const words = Array.isArray(catalog.words) ? catalog.words : []
    return { ...catalog, preview: words.slice(0, MOST_SHOWN), hasMore: words.length > MOST_SHOWN }
  }),
})

/** The lessons of a textbook with their new words and the pupil's stars. */
export function createWordChapterCatalog({ user = currentUser, api = wordChapterApi, source = wordBookSource }: Parts = {}) {
  const state = shallowReactive({
    /** 0 until one is known. */
    bookId: 0,
    /** What the pupil came to do: "study", "read", "write", "xxl" or just look. */
    type: '',
    /** The open unit; -1 when all are closed. */
    index: -1,
    loading: false,
    /** Why the lessons aren't there. */
    failure: '',
    picker: false,
    rule: false,
    book: null as BookChapters | null,
    units: [] as WordUnit[],
    /** Those that may be chosen instead: of the same stage. */
    books: [] as CatalogBook[],
    /** Null while nobody knows them: dark stars look as if all were gone. */
    stars: null as WordStars | null,
  })
  const session = new PageSession(user)
  const beginStars = session.latest()

  const indexKey = () => `newword_list_index_${state.bookId}`

  function storedIndex(units: WordUnit[]): number {
    const index = storage.getCache<{ chapter_index?: number }>(indexKey())?.chapter_index
    return Number.isInteger(index) && index! >= -1 && index! < units.length ? index! : 0
  }

  /** Whatever is on its way comes too late. */
  function invalidate(): void {
    session.reset()
    Object.assign(state, { picker: false, rule: false })
  }

  async function refreshStars(): Promise<void> {
    const userid = user()?.userid
    if (!session.visible || !state.units.length) return
    if (!userid) {
      state.stars = {}
      return
    }
    const isWanted = beginStars()
    try {
      const stars = await api.stars(userid, state.bookId)
      if (isWanted()) state.stars = stars
    }
    catch {
      // The stars stay as they are until the next showing.
    }
  }

  /** Until a book has told its stage, there are others to choose all the same: it may be the one that can't be loaded. */
  function offerBooks(stages: TextbookStage[]): void {
    const stage = stages.find(({ books }) => books.some(({ book_id }) => sameId(book_id, state.bookId))) ?? stages[0]
    if (!state.books.length) state.books = stage?.books ?? []
  }

  async function loadLessons(): Promise<void> {
    if (!session.visible || !user()?.userid) return
    await loadPage(state, session, async (isWanted) => {
      const bookId = state.bookId || await source.defaultBook()
      if (isWanted()) state.bookId = bookId
      const stages = source.stages().catch(() => [])
      void stages.then(offerBooks)
      const [{ word_chapter: units = [] }, book] = await Promise.all([api.chapters(bookId), source.book(bookId)])
      const stage = (await stages).find(stage => sameId(stage.stage_id, book.stage_id))
      if (!isWanted()) return
      Object.assign(state, { book, units, books: stage?.books ?? [], index: storedIndex(units) })
      void refreshStars()
    })
  }

  const refresh = () => state.book ? refreshStars() : loadLessons()

  return withSession(session, {
    state,
    units: computed(() => state.units.map(preview)),
    isLit: (catalogId: number | string, star: string) => state.stars?.[catalogId]?.includes(star) ?? false,

    load(query: Record<string, string>): void {
      state.bookId = Number(query.book_id) || Number(readBookHistory()?.book_id) || 0
      state.type = query.type ?? ''
    },

    /** The lessons wait on the device when the app has started. */
    prepare(): void {
      if (state.bookId) Promise.all([api.chapters(state.bookId), source.book(state.bookId)]).catch(() => {})
    },

    show(): Promise<void> {
      return refresh()
    },

    fallback: '请求失败',

    hide(): void {
      invalidate()
    },

    forget(): void {
      state.stars = null
    },

    select(id: number | string): void {
      if (!session.visible) return
      state.picker = false
      if (sameId(id, state.bookId)) return
      invalidate()
      Object.assign(state, { bookId: Number(id), book: null, units: [], stars: null })
      void loadLessons()
    },

    expand(index: number): void {
      if (!session.visible || !state.units[index]) return
      state.index = state.index === index ? -1 : index
      storage.setMark(indexKey(), { chapter_index: state.index }, 3 * DAY)
    },

    open(catalogId: number | string): void {
      if (session.visible) void navigate('navigateTo', practiceOf(state.type, catalogId, state.index))
    },

    share: () => ({
      title: 'Voxbell - 免费小初高语文听、学、读、背、练',
      path: PAGE,
      params: { book_id: state.bookId, type: state.type },
      imageUrl: ReadingImages.shareList,
    }),
  }) satisfies PageModel & Record<string, unknown>
}
