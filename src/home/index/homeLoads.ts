/*
 * Fills one reactive state with the data of the home page. A load first brings the textbook up to
 * date, then asks for summary and homework, while cards, points, share text and reading book wait
 * for the first render. Each request takes a check along, and its answer is written only if that
 * check still holds. Loads with the same key share one promise; hiding the page or changing the
 * pupil drops the kept promises, so that the next load asks again.
 */
import { shallowReactive, watch } from 'vue'
import type { BookSummary } from '@/core/learning/chapters'
import { messageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import { pointsService } from '@/core/points'
import { reporter } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import type { HomeAudience } from '../shared/homeAudience'
import { HomeDataService, type PoetrySummary } from '../shared/homeDataService'
import { settle } from '../shared/settle'
import type { ShareDetail } from '@/core/share/answers'
import type { HomeEntryQuery, LatestHomework, MorningStatistic, PoemChallenge, ReferenceBookCard } from '../shared/types'
import type { createHomeBook } from './homeBook'

interface HomeState {
  /**
   * An empty object until an answer has come.
   */
  summary: BookSummary
  /** Null until it is known, like the poems: 0 would frighten. */
  morning: MorningStatistic | null
  /** Undefined until it is known whether there is one, like the reading book. */
  challenge?: PoemChallenge | null
  poetry: PoetrySummary | null
  /**
   * Null both before anything is known and when the server says that there is none.
   */
  homework: LatestHomework | null
  share: ShareDetail
  reference?: ReferenceBookCard
}

interface HomeLoadParts {
  page: PageSession
  book: ReturnType<typeof createHomeBook>
  audience: Pick<HomeAudience, 'user' | 'ready' | 'channel' | 'isPartner'>
  /** Resolves when the page stands on the screen: what lies below the fold waits for it. */
  firstRender: Promise<unknown>
  /** Runs on every full load. */
  greet(user: UserRecord): void
  data?: HomeDataService
  refreshPoints?(): Promise<void>
}

/**
 * Asked after each wait, before anything is written.
 */
type Check = () => boolean

const PRIMARY = 1
const SENIOR = 3

/**
 * `challenge` is named although it is undefined: `Object.assign` would otherwise leave the old one
 * in the state.
 */
const emptyCards = () => ({ summary: {}, morning: null, challenge: undefined, poetry: null })

/** Loads what the home page shows of the textbook and the pupil: first what stands on the first screen, then the rest. */
export function createHomeLoads({ page, book, audience, firstRender, greet, data = new HomeDataService(), refreshPoints = () => pointsService.refresh() }: HomeLoadParts) {
  const { user, ready, channel, isPartner } = audience
  // Shallow: only the replacement of a whole field is noticed, not a change inside it.
  const state = shallowReactive<HomeState>({ ...emptyCards(), homework: null, share: {}, reference: undefined })
  // The full load under way, forgotten as soon as it ends.
  let run: { key: string, done: Promise<void> } | null = null
  // Kept after its end, unlike `run`, so that later loads for the same pupil and book do not ask
  // again.
  let summary: { key: string, done: Promise<void> } | null = null
  let cards = 0
  // Starts as an empty object, so the first load hands over an entry even without a query; null
  // means that it was handed over for a pupil.
  let entry: HomeEntryQuery | null = {}
  let hasShare = false
  let referenceOwner: UserRecord['userid'] | null = null

  // Wherever another textbook was chosen: the cards tell of one.
  watch(() => book.current.value?.book_id, () => Object.assign(state, emptyCards()), { flush: 'sync' })

  /** Holds during this showing, for this pupil and this book. */
  function stillWanted(): Check {
    // Both values are taken now, so this has to be called before the wait that it guards.
    const view = page.capture()
    const id = book.current.value?.book_id
    return () => page.valid(view) && book.current.value?.book_id === id
  }

  function loadSummary(): Promise<void> {
    const id = book.current.value?.book_id
    if (!id || !user.value || !page.visible) return Promise.resolve()
    // Pupil 7 with book 1 gives `7:1`; another pupil or another book gives another key and with it
    // a new request.
    const key = `${user.value.userid}:${id}`
    if (summary?.key !== key) summary = { key, done: fetchSummary(id) }
    return summary.done
  }

  async function fetchSummary(id: number | string): Promise<void> {
    const wanted = stillWanted()
    try {
      const answer = await data.book(id)
      if (!wanted()) return
      state.summary = answer
      // Not awaited: the summary counts as loaded without the catalog's answer.
      if (!answer.pv_book_id) void addMaterialsId(wanted)
    }
    catch (error) {
      // A stale failure must not go on to the next line, where it would drop the promise of a
      // newer request.
      if (!wanted()) return
      summary = null
      console.error('[首页] 教材信息加载失败', id, messageOf(error))
      void reporter.report({ error, scene: 'request', page: '/pages/index/index', data: { block: '教材信息', book_id: id } })
    }
  }

  /** Only the catalog knows some books' id in the library of study materials. */
  async function addMaterialsId(wanted: Check): Promise<void> {
    // Without an answer or an id this is NaN, and the summary stays as it is.
    const pv_book_id = Number((await book.refreshCover())?.pv_book_id)
    if (pv_book_id && wanted()) state.summary = { ...state.summary, pv_book_id }
  }

  async function loadCards(): Promise<void> {
    const pupil = user.value
    if (!book.current.value || !pupil || !page.visible || !ready.value) return
    const { book_id, grade_id, stage_id } = book.current.value
    // `loadRest` and `reload` may both ask for the same pupil and book, and `holds` is then true
    // for both. The counter decides: once the second call has made it 2, the first, with turn 1,
    // writes nothing more.
    const turn = ++cards
    const holds = stillWanted()
    const wanted = () => turn === cards && holds()
    // A card that does not fit the stage leaves `false` in the list, which `Promise.all` takes as
    // done. For morning and poems a null answer becomes an empty object, since null in the state
    // means not known yet.
    await Promise.all([
      stage_id === PRIMARY && settle(data.morning(pupil, grade_id), wanted, (morning) => { state.morning = morning ?? {} }),
      stage_id !== SENIOR && settle(data.challenge(grade_id), wanted, (challenge) => { state.challenge = challenge }),
      settle(data.poetry(book_id, pupil.userid), wanted, (poetry) => { state.poetry = poetry ?? {} }),
    ])
  }

  async function loadRest(pupil: UserRecord, wanted: Check): Promise<void> {
    await firstRender
    if (!wanted()) return
    void book.refreshCover()
    await Promise.all([
      loadCards(),
      refreshPoints(),
      !hasShare && settle(data.share(), wanted, (share) => {
        hasShare = true
        state.share = share ?? {}
      }),
      referenceOwner !== pupil.userid && settle(data.reference(), wanted, (reference) => {
        referenceOwner = pupil.userid
        state.reference = reference
      }),
    ])
  }

  // `wanted` does not look at the book here, because `update` itself may change it.
  async function loadAll(wanted: Check): Promise<void> {
    await book.update()
    if (!wanted()) return
    const pupil = user.value
    if (!pupil) {
      // For a guest the entry is kept, so that it can be handed over again with the pupil after
      // signing in.
      if (entry) void data.handleEntry(entry, null)
      return void firstRender.then(book.refreshCover)
    }
    // Only fills a gap; what is already shown stays until the server answers.
    state.homework ??= data.knownHomework(pupil.userid)
    // `ready` is part of the key in `load`, so the next load after it turns true is a full one.
    if (!ready.value) return loadSummary()
    if (entry) void data.handleEntry(entry, pupil)
    entry = null
    greet(pupil)
    await Promise.all([
      loadSummary(),
      settle(data.homework(pupil.userid), wanted, (homework) => { state.homework = homework }),
      loadRest(pupil, wanted),
    ])
  }

  return {
    state,
    enter: (query: HomeEntryQuery) => { entry = { ...query } },

    load(): Promise<void> {
      if (!page.visible) return Promise.resolve()
      // For example `7:true::false:1` for pupil 7 with an empty channel and book 1. A load with
      // another key takes the place of the run, whose check then fails.
      const key = [user.value?.userid, ready.value, channel.value, isPartner.value, book.current.value?.book_id].join(':')
      if (run?.key === key) return run.done
      const view = page.capture()
      // Stands in `run` before `loadAll` starts, for the check recognises its own run by this very
      // object.
      const mine = { key, done: Promise.resolve() }
      run = mine
      mine.done = loadAll(() => run === mine && page.valid(view)).finally(() => {
        // A run that was replaced must not clear its successor.
        if (run === mine) run = null
      })
      return mine.done
    },

    /** A book was chosen on this page. */
    reload(isRendered: boolean): void {
      // Makes the summary load again even if the same book was chosen.
      summary = null
      void book.refreshCover()
      void loadSummary()
      // Before the first render the cards are left to the run that waits for it; it takes the book
      // that is current then.
      if (isRendered) void loadCards()
    },

    hide() {
      // The state is not emptied: the page shows its old content until new answers come.
      run = summary = null
    },

    /** Something has arrived that the cards tell of. What they say of homework may be what was just handed in. */
    renew(): void {
      run = null
      if (state.homework && user.value) state.homework = data.knownHomework(user.value.userid)
      // Goes through `this`, so `renew` has to be called on the returned object.
      void this.load()
    },

    forgetUser() {
      // The share text stays, as it is not asked for per pupil; the reading book has an owner and
      // goes.
      run = summary = null
      referenceOwner = null
      Object.assign(state, emptyCards(), { homework: null, reference: undefined })
    },
  }
}
