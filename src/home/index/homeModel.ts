/*
 * Holds the state of the home tab: the current textbook, the picker, the share text and whether
 * adverts may be shown. `load` notes the book of the link, and `prepare` and `show` then settle on
 * a book; cover and share text follow in the background. Whatever the source of a book, it goes
 * through one function that puts it into the state, the history and the shared book store. After
 * each wait that can lead to a change of book, the code checks that the page still exists and that
 * no other book has come in between.
 */
import { computed, reactive } from 'vue'
import { useAppStore } from '@/core/app/store'
import { DefaultTextbooks, readBookHistory, sameId, saveBookHistory, type Textbook, textbookCatalog, textbookCover, useBookStore } from '@/core/books'
import { type AppConfig, loadAppConfig } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { isPartnerChannelMember, useDistributionStore } from '@/core/entry'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { appendQuery } from '@/core/router/url'
import { useMembershipStore } from '@/core/session/stores'
import { fetchShareDetail, type PageShareSpec, type ShareDetail } from '@/core/share'

export type StudyKind = 'read' | 'recite' | 'listen'

/**
 * The outside world of the page, passed as one object so that a caller can replace it.
 */
const collaborators = {
  loadAppConfig,
  // A function, because the store is to be asked at the time of the call, not while the module
  // loads.
  knownConfig: (): AppConfig | null => useAppStore().appConfig,
  readBookHistory,
  saveBookHistory,
  queryBook: (id: Textbook['book_id']) => textbookCatalog.queryBook(id),
  navigate,
  fetchShareDetail,
}

const HOME_SHARE = 1
const SHARE_TITLE = '新学期语文提升计划，课本内容轻松get！同步听、学、读、背、练，逆袭当学霸！'
const SHARE_PICTURE = `${urlBases.cos}/yw-static/images/banner-Group-4435-2x-yw.png`

/**
 * Assumed while the real distributor is unknown. With it a VIP member counts as a partner's, but
 * an ordinary pupil does not and gets adverts at once.
 */
const anyPartner = { channel_group: 'pmwq' }

/**
 * Ids may be texts: '12' passes, while 0, a missing value or 'abc' fails, since NaN is not greater
 * than 0.
 */
const isWhole = (book: Textbook | null): book is Textbook => !!book && Number(book.book_id) > 0 && Number(book.grade_id) > 0

/** The first tab: the pupil's textbook, and the ways into its lessons. */
export function createHomePage(parts = collaborators) {
  const state = reactive({ book: null as Textbook | null, pickerOpen: false, active: false, share: null as ShareDetail | null })
  const user = computed(() => useMembershipStore().effectiveUser)
  const entry = useDistributionStore()
  /** Each return to the app processes the entry anew; what was known before holds meanwhile. */
  const isEntryKnown = computed<boolean>(was => entry.status === 'ready' || entry.status === 'error' || (!!was && entry.status === 'loading'))
  /** Until then every member might be a partner's. */
  const isPartner = computed(() => isPartnerChannelMember(isEntryKnown.value ? entry.assocDistributor : anyPartner, user.value))
  const hasAdverts = computed(() => !!user.value && !isPartner.value)
  /** Adverts are chosen for this pupil and channel. */
  const adContext = computed(() => `${user.value?.userid}:${entry.assocDistributor?.channel ?? ''}`)
  // Book id from the link; it has an effect only if `load` runs before the first book is chosen.
  let wanted: string | undefined
  let alive = true

  function apply(book: Textbook): void {
    // Makes a new object each time, by which `refreshCover` can tell that a book was applied
    // meanwhile.
    state.book = { ...book, book_img: textbookCover(book) }
    parts.saveBookHistory(state.book)
    useBookStore().select(state.book)
  }

  /** The book of the link, else the last one, else the one that fits the configured grade and term. */
  async function chooseBook(): Promise<void> {
    const { selected } = useBookStore()
    // A book selected elsewhere in the app goes before the one shown here. After `apply` both ids
    // agree, so the next call stops one line further down.
    if (selected && (!state.book || !sameId(selected.book_id, state.book.book_id))) return apply(selected)
    if (state.book) return
    // The link counts only if its book is among the default textbooks; otherwise the history
    // decides.
    const known = DefaultTextbooks.find(book => sameId(book.book_id, wanted)) ?? parts.readBookHistory()
    if (isWhole(known)) return apply(known)
    // A failed request falls back to the configuration known so far, then to an empty one, so the
    // choice still comes to an end.
    const config = await parts.loadAppConfig().catch(() => parts.knownConfig() ?? {} as AppConfig)
    // `prepare` and `show` both come here, and the other call may have applied a book during the
    // wait.
    if (!alive || state.book) return
    apply(DefaultTextbooks.find(book => sameId(book.term, config.term) && sameId(book.grade_id, config.grade)) ?? DefaultTextbooks[0]!)
  }

  /** Covers change with each edition; the catalog knows the latest. */
  async function refreshCover(): Promise<void> {
    const { book } = state
    if (!book) return
    const listed = await parts.queryBook(book.book_id).catch(() => null)
    // An answer for a book that is no longer the current one is dropped. A new cover goes through
    // `apply`, so history and store get it, too.
    if (alive && state.book === book && listed?.cover && listed.cover !== book.cover) apply({ ...book, cover: listed.cover })
  }

  async function loadShare(): Promise<void> {
    // Asks only while there is no share text; a failure leaves null, and the next showing tries
    // again.
    if (user.value) state.share ??= await parts.fetchShareDetail(HOME_SHARE).catch(() => null)
  }

  return {
    state,
    user,
    isPartner,
    hasAdverts,
    adContext,
    load: (query) => { wanted = query.book_id },
    prepare: chooseBook,
    // The cover needs the chosen book and therefore comes after the wait; neither it nor the share
    // text holds up the page.
    async show() {
      state.active = true
      await chooseBook()
      void refreshCover()
      void loadShare()
    },
    hide: () => { state.active = false },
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
    /** Opens an advert that is left to this page. */
    openBanner({ path }: { path: string }) {
      if (!path) return
      const { book_id, grade_id, term } = state.book ?? {}
      // The game hall needs to know the book: `?from=ad` becomes
      // `?from=ad&book_id=132948&grade_id=2&term=1`. Other paths stay as they are.
      const address = path.includes('/pages/gameHall/index') ? appendQuery(path, { book_id, grade_id, term }) : path
      // Web addresses open inside the page for web views, all others as pages of the app.
      const isWebPage = address.startsWith('http')
      void parts.navigate('navigateTo', isWebPage ? { url: '/pkgCommon/pages/webview/index', params: { pageUrl: address } } : { url: address })
    },
    // Put together at each call, so a share text that came late is used. An empty title or picture
    // gives way to the built-in one, too.
    share: (): PageShareSpec => ({
      title: state.share?.content || SHARE_TITLE,
      path: '/pages/index/index',
      params: { book_id: state.book?.book_id },
      imageUrl: state.share?.image_url || SHARE_PICTURE,
    }),
  } satisfies PageModel & Record<string, unknown>
}
