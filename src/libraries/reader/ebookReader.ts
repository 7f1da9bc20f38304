/*
 * Runs one open textbook: it gets access, contents and pages from the service, turns taps into
 * sound, and saves the place when the book is hidden. The caller runs load with the query and then
 * show; views read the shared reactive state and the values computed from it. Work that outlasts
 * an await checks a token of the page session before it touches the state, so late answers for a
 * hidden or reset page are dropped. Playing goes through stop first, and its counter ends a
 * reading on that still waits for a page. When a clip ends, a timer leads on to the next one.
 */
import { computed, markRaw, reactive } from 'vue'
import { useAppStore } from '@/core/appStore'
import { sameId } from '@/core/books/textbook'
import { plainMessageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import { goBack, navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { painted } from '@/platform/idle'
import { pageStack } from '@/platform/pages'
import { createComeback } from '@/study/audio/comeback'
import { type EbookCatalog, normalizeEbookCatalog, placeOf } from './catalog'
import { buildEbookPage, type EbookPage, nextRegion, regionAt } from './ebookPage'
import { ebookService, type EbookService, SOURCE } from './ebookService'
import type { EbookAccess, EbookPageAnswer } from './answers'
import { createClipPlayer, type ReaderAudio } from './playback'
import { asPlace, isSpeed, placeHere, readPlace, readPreferences, type ReaderSpeed, saveSettings } from './readerSettings'

const HOME = '/pages/index/index'
const READER = '/pkgReading/pages/textbook_reading/index'

/** So many pages on each side of the current one are kept. */
const KEPT = 3
const LOST = '课本页加载失败，请重试'
const PAUSE = 500
const TOLD = 1000
/** What the foot of the page needs. */
const FOOT = 125

interface Viewport {
  /** Of the page's picture. */
  width: number
  /** Of the whole screen. */
  height: number
  navHeight: number
}

interface Collaborators {
  user?(): UserRecord | null
  viewport(): Viewport
  audio(): ReaderAudio
  report?(error: unknown): void
  service?: Pick<EbookService, 'access' | 'catalogs' | 'page' | 'auth'>
}

type ReaderMode = 'repeat' | 'continuous'

/** A publisher proves the licence for its own books. */
const isVerifiable = ({ status, version, third_party }: EbookAccess) => status === 'success' && !!version?.includes('人教') && third_party === SOURCE.licensed

/**
 * A function, so that the start and forget each get objects of their own. The book's number and
 * index are left out on purpose: they outlive a change of pupil.
 */
const nothingOpen = () => ({
  access: null as EbookAccess | null,
  chapters: [] as EbookCatalog['chapters'],
  pages: [] as EbookCatalog['pages'],
  loaded: {} as Record<number, EbookPage>,
  /** Why pages didn't come. */
  missing: {} as Record<number, string>,
  selected: -1,
  continuous: false,
  repeat: false,
  qr: '',
})

const nothingOver = () => ({ menu: false, settings: false, more: false, scan: false })

/** A textbook whose lines can be tapped and heard. */
export function createEbookReader({ user = currentUser, viewport, audio, report = () => {}, service = ebookService }: Collaborators) {
  const state = reactive({
    bookId: 0,
    index: 0,
    loading: false,
    failure: '',
    isDeadEnd: false,
    /** A clip sounds, or the next one follows in a moment. */
    playing: false,
    speed: '1.0' as ReaderSpeed,
    clickAreas: false,
    ...nothingOpen(),
    ...nothingOver(),
  })
  const session = new PageSession(user)
  // The raw answers of the pages in state.loaded, kept because a new width needs the regions
  // worked out again. Both must be filled and emptied together.
  const answers = new Map<number, EbookPageAnswer>()
  // Requests under way by page number, so that a second call for the same page joins the first.
  const pending = new Map<number, Promise<void>>()
  /** Whose book is open. */
  let owner: UserRecord['userid'] | undefined
  // Whether the query named a page. Then the stored place isn't used, even if the service answers
  // with another book.
  let hasAskedPlace = false
  let isVerifying = false
  // The index of the clip last played on the current page. -1 makes reading on begin with clip 0.
  let lastClip = -1
  /** Counts every stop, which ends what was to be played next. */
  let stops = 0
  let timer: ReturnType<PageSession['later']> | undefined

  const current = computed(() => state.loaded[state.pages[state.index]!])
  // The number of the last page, not how many there are: a book with pages 5 to 12 gives 12.
  const total = computed(() => state.pages.at(-1) ?? 0)
  const place = computed(() => placeOf(state.chapters, state.pages[state.index]))
  // Vue hands the former value to the getter. With a height of 800 and a bar of 50, there is room
  // while the picture is less than 625 high.
  const moreBar = computed<boolean>((before = false) => {
    // While a page is on its way, nothing below it jumps.
    if (!current.value) return before
    const { height, navHeight } = viewport()
    return height - navHeight - FOOT > current.value.height
  })

  // Call it before the first await: the token stands for the moment it was taken.
  const stillWanted = () => {
    const token = session.capture()
    return () => session.valid(token)
  }

  const comeback = createComeback(() => session.visible && state.continuous)

  const player = createClipPlayer(audio, () => state.speed, {
    ended() {
      comeback.succeeded()
      state.playing = session.visible && (state.repeat || state.continuous)
      if (state.playing) wait(goOn, PAUSE)
    },
    // A call, or another app, has taken the sound. The book waits for the next tap, and the screen may go dark.
    paused() {
      if (state.playing) stop()
    },
    failed(error) {
      if (!session.visible) return
      report(error)
      const goesOn = state.playing && state.continuous
      // With the same line once more.
      if (goesOn) lastClip--
      else stop()
      // While reading on, the retry is arranged within this condition, and the message appears
      // only if the failure is news.
      if (!goesOn || readOnLater()) showToast({ title: '音频播放失败，请重试' })
    },
  })

  // There is one timer for everything that waits, so a new task replaces the one before it.
  function wait(task: () => void, delay: number): void {
    session.cancel(timer)
    timer = session.later(task, delay)
  }

  // Ends the sound and whatever would follow it: the retry, the timer, and a readOn that is
  // waiting for its page. The modes and the marked line stay as they are.
  function stop(): void {
    comeback.drop()
    stops++
    session.cancel(timer)
    player.stop()
    state.playing = false
  }

  // Opening a book

  function load(query: Record<string, string | undefined>): void {
    // A missing number, or one that can't be read, becomes 0.
    state.bookId = Number(query.book_id || query.pv_book_id) || 0
    hasAskedPlace = query.currentSwiper !== undefined
    state.index = hasAskedPlace ? asPlace(query.currentSwiper) : readPlace(state.bookId)
  }

  async function refresh(): Promise<void> {
    const reader = user()
    if (!session.visible || !reader?.userid || state.loading) return
    session.reset()
    // Noted before anything is fetched, because fetchPage compares it with the pupil it asked for.
    owner = reader.userid
    await loadPage(state, session, isWanted => open(reader, isWanted).catch((error) => {
      // The error is passed on in any case, so that loadPage learns of it, but reported only while
      // the page still waits for it.
      if (isWanted()) report(error)
      throw error
    }), '加载失败')
    // After a dead end the message stays for a second. Then it goes back, or home if no page lies
    // below.
    if (state.failure && state.isDeadEnd) wait(() => void (pageStack.value.length > 1 ? goBack() : navigate('reLaunch', { url: HOME })), TOLD)
  }

  async function open(reader: UserRecord, isWanted: () => boolean): Promise<void> {
    const access = await service.access(state.bookId, reader)
    if (!isWanted()) return
    if (access.third_party === SOURCE.notOnAndroid && useAppStore().device?.platform === 'android') {
      showToast({ title: '即将上线' })
      return wait(() => void navigate('switchTab', { url: HOME }), TOLD)
    }
    if (access.method === 'h5') {
      const { status } = await navigate('redirectTo', { url: '/pkgCommon/pages/webview/index', params: { pageUrl: access.buy_link ?? '' } })
      if (status === 'failed') throw new Error('页面打开失败，请重试')
      return
    }
    state.access = access
    // The service may answer with another book. Its own stored place then replaces the one read in
    // load.
    if (access.book_id && !sameId(access.book_id, state.bookId)) {
      state.bookId = Number(access.book_id)
      if (!hasAskedPlace) state.index = readPlace(state.bookId)
    }
    const catalog = normalizeEbookCatalog(await service.catalogs(access.res_id))
    if (!isWanted()) return
    answers.clear()
    // The place may come from a link or from storage and lie beyond the book: 99 in a book of nine
    // pages becomes 8.
    Object.assign(state, catalog, { loaded: {}, missing: {}, index: Math.min(state.index, catalog.pages.length - 1) })
    await page(state.index)
    // The next page isn't waited for, so a slow one doesn't hold up the book.
    if (isWanted()) void page(state.index + 1)
  }

  // Pages

  function page(index: number): Promise<void> {
    const pageNo = state.pages[index]
    const reader = user()
    // An index outside the book, such as -1 before the first page, ends here too, so callers may
    // ask for neighbours without checking.
    if (!session.visible || !state.access || !reader?.userid || pageNo === undefined || state.loaded[pageNo]) return Promise.resolve()
    const underWay = pending.get(pageNo)
    if (underWay) return underWay
    const load = fetchPage(state.access, pageNo, reader.userid).finally(() => {
      // Hiding clears the map, and a newer request may have taken this place since. Only the
      // request's own entry is removed.
      if (pending.get(pageNo) === load) pending.delete(pageNo)
    })
    pending.set(pageNo, load)
    return load
  }

  // A failed request ends in state.missing, not in a rejection. Callers may leave the promise
  // alone, and those who wait must look whether the page is there.
  async function fetchPage(access: EbookAccess, pageNo: number, userid: UserRecord['userid']): Promise<void> {
    const isWanted = stillWanted()
    // Has to be read before the next line deletes the old message. While reading on, a page that
    // was already missing doesn't raise a second message.
    const isNews = !state.continuous || !state.missing[pageNo]
    delete state.missing[pageNo]
    try {
      const answer = await service.page(access, pageNo, userid)
      // The pupil may have changed or turned many pages meanwhile. A page that is far away by now
      // would only have to be dropped again.
      if (!isWanted() || owner !== userid || isFar(pageNo)) return
      state.loaded[pageNo] = draw(pageNo, answer)
      answers.set(pageNo, answer)
    }
    catch (error) {
      if (!isWanted()) return
      const title = state.missing[pageNo] = plainMessageOf(error, LOST)
      report(error)
      if (isNews) showToast({ title })
    }
  }

  // markRaw spares Vue from observing all regions. Changes are still seen because a page is
  // replaced as a whole.
  const draw = (pageNo: number, answer: EbookPageAnswer) => markRaw(buildEbookPage(pageNo, answer, viewport().width))
  // Distance counts positions in the book, not page numbers, which may have gaps. At index 10, the
  // indexes 7 to 13 are kept.
  const isFar = (pageNo: number) => Math.abs(state.pages.indexOf(pageNo) - state.index) > KEPT

  function dropFarPages(): void {
    for (const pageNo of Object.keys(state.loaded).map(Number).filter(isFar)) {
      delete state.loaded[pageNo]
      answers.delete(pageNo)
    }
  }

  /** A page without its picture is none. It can be asked for again. */
  function lostPicture(pageNo: number): void {
    delete state.loaded[pageNo]
    answers.delete(pageNo)
    state.missing[pageNo] = LOST
  }

  /** The page is shown in another size: what can be tapped moves with it. */
  function resized(): void {
    for (const [pageNo, answer] of answers) state.loaded[pageNo] = draw(pageNo, answer)
  }

  function moveTo(index: number): void {
    if (index === state.index) return
    state.index = index
    // Both belong to the page that was left. On the same page they stay, which lets readOn go on
    // behind the last clip.
    state.selected = lastClip = -1
  }

  async function change(index: number): Promise<void> {
    if (index === state.index || state.pages[index] === undefined) return
    stop()
    moveTo(index)
    await page(index)
    // Asking for pages takes a cheap phone longer than a frame, and this one is still on its way to the middle.
    await painted()
    // It uses state.index, not the argument: another page may have been turned to during the two
    // waits.
    void page(state.index - 1)
    void page(state.index + 1)
    dropFarPages()
  }

  function openEntry(entry: { pns?: number | string } | undefined): void {
    if (!entry) return
    state.menu = false
    // The entry's first page may be text, while pages holds numbers. If it isn't found, the index
    // is -1 and change does nothing.
    void change(state.pages.indexOf(Number(entry.pns)))
  }

  // Hearing

  function play(selected: number): void {
    const region = current.value?.regions[selected]
    const address = region && current.value!.clips[region.pcno]?.zurl
    // The region is looked up first, then the old sound ends, even if the new line turns out to be
    // silent.
    stop()
    state.selected = address ? selected : -1
    if (!address) return
    lastClip = region.pcno
    state.playing = true
    player.play(address)
  }

  // Swipers may report taps for a neighbouring page, which are ignored. A caller that knows the
  // region passes its index, and the coordinates don't matter.
  function tap(pageIndex: number, x: number, y: number, regionIndex?: number): void {
    if (!session.visible || pageIndex !== state.index || !current.value) return
    const selected = regionIndex ?? regionAt(current.value, x, y)
    if (selected < 0) state.selected = -1
    else play(selected)
  }

  function goOn(): void {
    if (state.continuous) return void readOn()
    // The clip is looked up by lastClip, not by the marked region, since a tap beside all regions
    // clears the mark but not the sound.
    const address = state.repeat && current.value?.clips[lastClip]?.zurl
    if (address) player.play(address)
    else state.playing = false
  }

  /** Plays the next clip of the book, on whichever page it stands. */
  async function readOn(): Promise<void> {
    const [isWanted, before, start] = [stillWanted(), stops, state.index]
    // Any stop in the meantime, such as a tap or a turned page, raises the counter and ends this
    // run.
    const goesOn = () => isWanted() && state.continuous && before === stops
    for (let index = start; index < state.pages.length; index++) {
      // In the first round this changes nothing, so the search goes on after the last clip. On a
      // later page lastClip is -1 and it starts at 0.
      moveTo(index)
      await page(index)
      if (!goesOn()) return
      // The index stays on the missing page, so the retry asks for this one again.
      if (!current.value) return void readOnLater()
      const region = nextRegion(current.value, lastClip + 1)
      if (region < 0) continue
      play(region)
      dropFarPages()
      return void page(index + 1)
    }
    stop()
    state.continuous = false
    showToast({ title: '连读完毕' })
  }

  /** Without a network it waits where it is. Tells whether this is news. */
  function readOnLater(): boolean {
    state.playing = false
    return comeback.failed(() => void readOn())
  }

  function toggle(mode: ReaderMode): void {
    const isOn = !state[mode]
    // Both modes go off before the chosen one is set, so at most one is on. A clip that sounds now
    // plays to its end either way.
    Object.assign(state, { repeat: false, continuous: false, [mode]: isOn })
    if (isOn) showToast({ title: mode === 'repeat' ? '复读模式已开启，再次点击可取消' : '连读读模式已开启，再次点击可取消' })
  }

  // The licence

  async function auth(): Promise<void> {
    const { access } = state
    const userid = user()?.userid
    if (!access || !userid || isVerifying || !isVerifiable(access)) return
    const isWanted = stillWanted()
    isVerifying = true
    try {
      const text = await service.auth(access, userid)
      if (typeof text !== 'string' || !text.trim()) throw new Error('版权核验内容无效')
      if (isWanted()) Object.assign(state, { qr: text, scan: true })
    }
    catch (error) {
      if (!isWanted()) return
      report(error)
      showToast({ title: plainMessageOf(error, '版权核验加载失败，请重试') })
    }
    finally {
      // After hiding, the flag has already been cleared and may belong to a newer check, which
      // this one mustn't release.
      if (isWanted()) isVerifying = false
    }
  }

  // The life of the page

  function hide(): void {
    // A book that lies below another one has been saved already, and mustn't take its place when it is closed.
    if (session.visible && state.pages.length) {
      const { bookId, speed, clickAreas, index } = state
      saveSettings({ book_id: bookId, speed, isShowClick: clickAreas, articleIndex: place.value.chapter, cArticleIndex: place.value.child, currentSwiper: index })
    }
    stop()
    session.hide()
    // Answers to these requests will be dropped, so the next show has to be free to ask again.
    pending.clear()
    isVerifying = false
    Object.assign(state, nothingOver())
  }

  // Empties what belongs to the pupil. With no pages left, the next show fetches the book anew at
  // the same index.
  function forget(): void {
    session.reset()
    owner = undefined
    lastClip = -1
    answers.clear()
    Object.assign(state, nothingOpen())
  }

  return {
    state,
    current,
    total,
    place,
    moreBar,
    load,
    async show() {
      session.show()
      // They may have been changed in a book that was opened from here.
      Object.assign(state, readPreferences())
      player.followSpeed()
      // An unfinished opening leaves no pages, and a change of pupil makes the owner differ: both
      // start from the beginning.
      if (!state.pages.length || owner !== user()?.userid) return refresh()
      // The same book may have been read on in a page above this one.
      await change(placeHere(state.bookId) ?? state.index)
      // If the place is the same, change does nothing. This fetches the current page in case
      // hiding has cut its request short.
      await page(state.index)
    },
    hide,
    forget,
    dispose() {
      // Hiding comes first: the place is saved only while the session is still visible and the
      // pages are there.
      hide()
      session.dispose()
      player.destroy()
      forget()
    },
    refresh,
    page,
    lostPicture,
    resized,
    tap,
    change,
    chapter(entry: number, child?: number) {
      const chapter = state.chapters[entry]
      if (child !== undefined) return openEntry(chapter?.children?.[child])
      // A chapter with children is opened in the list as well as turned to.
      if (chapter?.children?.length) chapter.expanded = true
      openEntry(chapter)
    },
    toggleChapter(entry: number) {
      if (!state.chapters[entry]?.children?.length) return
      // Opens one chapter and closes the others. One that is already open is closed.
      state.chapters.forEach((chapter, index) => { chapter.expanded = index === entry && !chapter.expanded })
    },
    toggle,
    speed(value: string) {
      if (!isSpeed(value)) return
      Object.assign(state, { speed: value, settings: false })
      player.followSpeed()
    },
    auth,
    go(url: string, params?: QueryValues) {
      stop()
      return navigate('navigateTo', { url, params })
    },
    stop,
    // The link names the page, so whoever opens it starts there and not at their own stored place.
    share: () => ({
      title: `${state.access?.version ?? ''}${state.access?.title ?? ''}高清电子课本免费在线阅读 - Voxbell`,
      path: READER,
      params: { book_id: state.bookId, currentSwiper: state.index },
    }),
  }
}

export type EbookReader = ReturnType<typeof createEbookReader>
