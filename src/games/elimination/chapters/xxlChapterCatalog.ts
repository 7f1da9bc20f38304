/*
 * Holds the state behind the page on which a lesson of a textbook is picked for the elimination
 * game. `load` has to set the book before `show`, which leads to `refresh`: the first time that
 * fetches the whole road, later only the marks of completed lessons, each time along with the
 * share text. `open` keeps the chosen lesson on the device, and the next full load reads it back
 * to decide where to scroll. Each request captures the session first and drops its answer if that
 * is no longer valid.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { sameId } from '@/core/books/textbook'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { ShareDetail } from '@/core/share/details'
import { tryToKeep } from '@/core/storage/tryToKeep'
import { wordBookSource, wordChapterApi } from '@/literacy/chapters'
import type { WordUnit } from '@/literacy/chapters/wordChapterClient'
import { showToast } from '@/platform/dialogs'
import { buildChapterPathSections, type ChapterPathItem } from '../../shared/path/chapterPath'
import { type Id, xxlSharePicture } from '../xxlApi'

interface Parts {
  user?: () => Pick<UserRecord, 'userid'> | null
  api?: Pick<typeof wordChapterApi, 'chapters' | 'completed' | 'shareInfo'>
  source?: Pick<typeof wordBookSource, 'book'>
}

const START = '#bottom-path-section'
/**
 * In milliseconds: 3 × 24 × 60 × 60 × 1000.
 */
const THREE_DAYS = 259_200_000
const lastKey = (bookId: Id) => `xxlword_list_index_${bookId}`

/** The lessons of a textbook on the road on which the elimination game is chosen. */
export function createXxlChapterCatalog({ user = currentUser, api = wordChapterApi, source = wordBookSource }: Parts = {}) {
  // Shallow, so a change is noticed only when a field itself is replaced. Pushing into `chapters`
  // or `completed` would not redraw the road; assign a new array instead.
  const state = shallowReactive({
    bookId: 0,
    loading: false,
    /** Null until they are known. */
    chapters: null as WordUnit[] | null,
    completed: [] as Id[],
    failure: '',
    /** Grows whenever the road is to be brought to its target. */
    layout: 0,
    scrollTarget: START,
    share: {} as ShareDetail,
  })
  const session = new PageSession(user)
  // Number of the newest request for marks; an answer with a lower number is stale.
  let latestMarks = 0

  /** The lesson that was opened last, as long as the book still has it. */
  function lastLesson(bookId: Id, chapters: readonly WordUnit[]): string {
    const id = storage.getCache<{ catalog_id?: Id }>(lastKey(bookId))?.catalog_id
    // Only the lessons below the units are searched, not the units themselves. If lesson 7 was
    // kept and is still there, the target is `#catalog_7`; if nothing was kept or the lesson has
    // gone, it is `START`.
    const isThere = id !== undefined && chapters.some(({ children = [] }) => children.some(lesson => sameId(lesson.id, id)))
    return isThere ? `#catalog_${id}` : START
  }

  async function loadRoad(): Promise<void> {
    if (state.loading) return
    if (!state.bookId) {
      noteFailure(state, new DeadEnd('缺少课本信息'))
      return showToast({ title: state.failure })
    }
    const view = session.capture()
    Object.assign(state, { loading: true, failure: '' })
    try {
      const { bookId } = state
      // All three answers are needed at once: if one request fails, nothing is assigned, and
      // `chapters` stays null so that the next `show` tries the full load again.
      const [{ word_chapter: chapters = [] }, book, completed] = await Promise.all([api.chapters(bookId), source.book(bookId), api.completed(bookId)])
      if (!session.valid(view)) return
      // `layout` grows even if the target is the same as before, since an unchanged `scrollTarget`
      // alone would trigger nothing.
      Object.assign(state, { chapters, completed, scrollTarget: lastLesson(book.book_id ?? bookId, chapters), layout: state.layout + 1 })
    }
    catch (error) {
      if (!session.valid(view)) return
      noteFailure(state, error)
      showToast({ title: state.failure })
    }
    finally {
      // A load whose session has ended must not touch the flag, which may belong to a newer load
      // by then. `hide` resets it for that case.
      if (session.valid(view)) state.loading = false
    }
  }

  /** Whoever comes back from a game finds the road where it was, with the new marks on it. */
  async function refreshMarks(): Promise<void> {
    const view = session.capture()
    // If two refreshes overlap, the first holds 1 while `latestMarks` is already 2, so its late
    // answer can't overwrite the newer marks. A failed request gives null and leaves the old marks
    // standing.
    const mine = ++latestMarks
    const completed = await api.completed(state.bookId).catch(() => null)
    if (completed && mine === latestMarks && session.valid(view)) state.completed = completed
  }

  async function loadShare(): Promise<void> {
    const view = session.capture()
    const share = await api.shareInfo().catch(() => null)
    if (share && session.valid(view)) state.share = share
  }

  async function refresh(): Promise<void> {
    if (!session.visible || !user()?.userid) return
    // An empty array counts as loaded; only null leads to the full load. Refreshing the marks
    // leaves `scrollTarget` and `layout` alone, so the road doesn't jump.
    await Promise.all([state.chapters ? refreshMarks() : loadRoad(), loadShare()])
  }

  const page = withSession(session, {
    state,
    sections: computed(() => buildChapterPathSections(state.chapters ?? [], state.completed)),

    load(query: Record<string, string>): void {
      // A missing or non-numeric id becomes 0, which `loadRoad` reports as a missing textbook.
      state.bookId = Number(query.book_id) || 0
    },

    /** The lessons wait on the device when the app has started. */
    prepare(): void {
      // The answers are dropped and failures are swallowed here: this only asks early, and
      // `loadRoad` asks again and reports what goes wrong.
      if (state.bookId) Promise.all([api.chapters(state.bookId), source.book(state.bookId)]).catch(() => {})
    },

    show(): Promise<void> {
      return refresh()
    },

    fail(): void {
      showToast({ title: '请求失败' })
    },

    hide(): void {
      state.loading = false
    },

    forget(): void {
      // Only what belongs to the user goes. The chapters stay, so the next `show` fetches just the
      // marks and the share text.
      Object.assign(state, { completed: [], share: {} })
    },

    open({ id, isChapter, parentChapterIndex }: ChapterPathItem): void {
      if (!session.visible || isChapter) return
      // Kept before leaving, under the key of this book, so that `lastLesson` can find it at the
      // next full load.
      tryToKeep(storage, lastKey(state.bookId), { catalog_id: id }, THREE_DAYS)
      void navigate('navigateTo', { url: '/pkgLiteracy/pages/wordXxl/index', params: { catalog_id: id, chapter: parentChapterIndex } })
    },

    share: () => ({
      title: state.share.content || '一个记汉字的PK战场，邀请你来挑战!(无需下载)',
      path: '/pkgLiteracy/pages/wordXxlChapterList/index',
      params: { book_id: state.bookId },
      imageUrl: state.share.image_url || xxlSharePicture,
    }),
  }) satisfies PageModel & Record<string, unknown>
  return page
}
