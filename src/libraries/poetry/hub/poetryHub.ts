/*
 * Holds the state of the poetry entrance and fills it from two requests: the pupil's progress in a
 * book, and the poets and themes. A refresh first settles the book, then starts both side by side,
 * and each stores its own part if the page still wants it. Progress is asked for on every refresh,
 * while poets and themes are fetched until they have arrived once. Forgetting a pupil clears the
 * progress and leaves the rest.
 */
import { shallowReactive } from 'vue'
import { currentBookId } from '@/core/books/currentBook'
import { urlBases } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import { poetryPath } from '../pages'
import { type PoemApi, poemApi } from '../poemApi'
import type { PoemProgress, PoemSummary, PoemTheme, PoetItem } from '../answers'

interface Parts {
  user?(): Pick<UserRecord, 'userid'> | null
  api?: Pick<PoemApi, 'summary' | 'classify'>
  resolveBook?(): Promise<number>
}

/** The way into the library of poems: what the pupil knows by heart, and all the ways to find more. */
export function createPoetryHubModel({ user, api = poemApi, resolveBook = currentBookId }: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({
    bookId: 0,
    book: { book_id: 0 } as PoemProgress,
    recommend: [] as PoemProgress[],
    /** Null until it is known. */
    summary: null as PoemSummary['summary'] | null,
    authors: [] as PoetItem[],
    themes: [] as PoemTheme[],
    loaded: false,
    loading: false,
    failure: '',
  })
  // Set only after the poets and themes are stored, so a failed or dropped answer is asked for
  // again at the next refresh. `forget` leaves it alone, as it leaves the lists.
  let isClassified = false

  async function refresh(): Promise<void> {
    await loadPage(state, session, async (isWanted) => {
      // 0 stands for no book yet. Once resolved, the id is kept, so later refreshes skip this step
      // and `share` and `forget` can use it.
      const bookId = state.bookId || await resolveBook()
      if (!isWanted()) return
      state.bookId = bookId
      // Each part stands as soon as it arrives, even if the other one doesn't.
      await Promise.all([loadProgress(isWanted), loadClasses(isWanted)])
    }, '加载失败，请重试')
    // A failed load counts as loaded too; `failure` and a null `summary` tell it from a successful
    // one.
    if (state.failure) state.loaded = true
  }

  async function loadProgress(isWanted: () => boolean): Promise<void> {
    // An answer without a summary becomes an empty object, not null, because null means that no
    // answer has come.
    const { book = { book_id: state.bookId }, recommend = [], summary = {} } = await api.summary(state.bookId)
    if (isWanted()) Object.assign(state, { book, recommend, summary, loaded: true })
  }

  async function loadClasses(isWanted: () => boolean): Promise<void> {
    if (isClassified) return
    const { authors = [], themes = [] } = await api.classify()
    if (!isWanted()) return
    Object.assign(state, { authors, themes })
    isClassified = true
  }

  return withSession(session, {
    state,
    refresh,
    load({ book_id }: Record<string, string>): void {
      state.bookId = Number(book_id) || 0
    },
    show: () => refresh(),
    forget(): void {
      // Reset before clearing, so that an answer asked for the former pupil can't fill the emptied
      // state again.
      session.reset()
      Object.assign(state, { book: { book_id: state.bookId }, recommend: [], summary: null })
    },
    share: (): PageShareSpec => ({
      title: '古诗学习神器，帮孩子吃透课本古诗!',
      path: poetryPath('poetry'),
      params: { book_id: state.bookId },
      imageUrl: `${urlBases.static}/assets/vxbl/images/poetry/share.png`,
    }),
  })
}
