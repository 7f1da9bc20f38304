/*
 * Drives the page that lists a textbook's units with texts to read beside them. load keeps the
 * address's values, show then fetches the stages, chooses a book and opens it, and the pupil's
 * marks follow in a request of their own. Everything shown sits in one shallow reactive state, so
 * its fields have to be replaced rather than changed inside. Once a book is there, another show
 * renews only the marks.
 */
import { computed, shallowReactive } from 'vue'
import { readBookHistory } from '@/core/books/history'
import type { Textbook } from '@/core/books/textbook'
import { urlBases } from '@/core/config/settings'
import type { BookChapters } from '@/core/learning/chapterItem'
import { dropLoad, loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import type { FinishedMarks, SyncUnitBook, SyncUnitService, SyncUnitStage } from './syncUnits'

/** The unit that was open last. There is one for all books. */
interface SyncUnitSelection { book_id: number, index: number }

interface Parts {
  user?: () => Pick<UserRecord, 'userid'> | null
  service: SyncUnitService
  store: Pick<StorageService, 'getCache' | 'setMark'>
  go?: typeof navigate
}

const PAGE = '/pkgSyncRead/pages/index/index'
const SELECTION = 'sync_unit_select'
/**
 * Seven days in milliseconds: 7 × 24 × 3,600,000.
 */
const WEEK = 604_800_000

/** The book that the address asks for, else the one of its grade, else the one beside the pupil's textbook, else the first of all. */
export function chooseSyncBook(stages: SyncUnitStage[], { book_id, grade_id, term }: Record<string, string>, textbook?: Textbook | null): SyncUnitBook | undefined {
  const books = stages.flatMap(stage => stage.books)
  // Without a term the first book of the grade wins. A missing grade becomes NaN, which equals
  // nothing, so the search moves on to the next choice.
  const ofGrade = (grade: unknown, term: unknown) => books.find(book => book.grade_id === Number(grade) && (!term || book.term === Number(term)))
  return books.find(book => book.book_id === Number(book_id)) ?? ofGrade(grade_id, term) ?? ofGrade(textbook?.grade_id, textbook?.term) ?? books[0]
}

/** Texts to read aloud beside each unit of the textbook. */
export function createSyncIndex({ user = currentUser, service, store, go = navigate }: Parts) {
  // Parts asks only for a userid, while the session's type wants a whole record, hence the cast.
  const session = new PageSession(user as () => UserRecord | null)
  const state = shallowReactive({
    stages: [] as SyncUnitStage[],
    selected: null as SyncUnitBook | null,
    book: null as BookChapters | null,
    /** Null while nobody knows what was read. */
    records: null as FinishedMarks | null,
    menu: 1 as 0 | 1,
    unit: 0,
    picker: false,
    loading: false,
    failure: '',
  })
  const current = computed(() => state.book?.chapter[state.unit])
  let query: Record<string, string> = {}
  /** Serves only the first book. */
  let wantedUnit: number | undefined
  const beginMarks = session.latest()

  async function loadMarks(): Promise<void> {
    const userid = user()?.userid
    const { book, selected } = state
    if (!session.visible || !userid || !book || !selected) return
    const isWanted = beginMarks()
    try {
      const records = await service.learning(userid, selected.book_id)
      // Another book may have been opened during the request. Its ids differ, so marks of the
      // former book must not be put beside it.
      if (isWanted() && state.book === book) state.records = records
    }
    catch {
      // The marks stay as they are until the next showing.
    }
  }

  // Uses up the address's unit, so a second book falls back to the stored unit, which counts only
  // for the book it was chosen in. An index without a chapter, NaN included, gives 0.
  function unitOf(bookId: number, { chapter }: BookChapters): number {
    const stored = store.getCache<SyncUnitSelection>(SELECTION)
    const unit = wantedUnit ?? (stored?.book_id === bookId ? stored.index : 0)
    wantedUnit = undefined
    return chapter[unit] ? unit : 0
  }

  /** Takes the place of a load that is still on its way. */
  async function load(task: (isWanted: () => boolean) => Promise<void>): Promise<void> {
    dropLoad(state)
    state.picker = false
    await loadPage(state, session, task, '加载失败，请重试')
  }

  async function open(selected: SyncUnitBook, isWanted: () => boolean): Promise<void> {
    const book = await service.book(selected.book_id)
    // Leaving here, before unitOf runs, also keeps an outdated load from using up the address's
    // unit.
    if (!isWanted()) return
    // Until now the book before it stood there, with its marks.
    Object.assign(state, { book, selected, records: null, unit: unitOf(selected.book_id, book) })
    // Not awaited, so the units can show before the marks come. loadMarks catches its own failed
    // request.
    void loadMarks()
  }

  async function begin(): Promise<void> {
    if (state.book) return loadMarks()
    await load(async (isWanted) => {
      // Stages that came once are reused, so after a book failed to load the next attempt asks
      // only for the book.
      const stages = state.stages.length ? state.stages : await service.stages()
      if (!isWanted()) return
      state.stages = stages
      const book = chooseSyncBook(stages, query, readBookHistory())
      if (book) await open(book, isWanted)
    })
  }

  return withSession(session, {
    state,
    get current() { return current.value },
    // A dash means unknown, while an empty record gives 0. Texts with any kind of mark count, even
    // those that isRead denies: { 1: ['read'], 2: ['listen'] } gives 2.
    get count() { return state.records ? Object.keys(state.records).length : '–' },
    isRead: (id: number) => !!state.records?.[id]?.includes('read'),

    // Has to run before show, which chooses the first book by these values.
    load(values: Record<string, string>): void {
      query = values
      wantedUnit = 'unit_index' in values ? Number(values.unit_index) : undefined
    },
    async show(): Promise<void> {
      await begin()
    },
    hide(): void {
      state.picker = false
    },
    // Only the marks belong to a pupil. Stages and book are fetched without a userid and can stay
    // for the next one.
    forget(): void {
      state.records = null
    },

    async select(book: SyncUnitBook): Promise<void> {
      if (session.visible) await load(isWanted => open(book, isWanted))
    },
    chooseUnit(index: number): void {
      if (!session.visible || !state.book || !state.selected) return
      // A unit without texts is refused before anything changes, so it is neither shown nor
      // stored.
      if (!state.book.chapter[index]?.children?.length) return showToast({ title: '内容即将上线～' })
      state.unit = index
      store.setMark(SELECTION, { book_id: state.selected.book_id, index } satisfies SyncUnitSelection, WEEK)
    },
    openText: (id: number) => go('navigateTo', { url: '/pkgSyncRead/pages/reading/index', params: { id } }),
    share: (): PageShareSpec => ({
      title: '单元同步拓展阅读-让孩子的思维超越课本',
      path: PAGE,
      imageUrl: `${urlBases.static}/assets/vxbl/images/sync-read/share-02.png`,
      params: state.selected ? { book_id: state.selected.book_id } : undefined,
    }),
  })
}
