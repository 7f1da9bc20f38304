import { computed, shallowReactive } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { messageOf } from '@/core/messageOf'
import { today } from '@/core/page/calendar'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import { choices } from '@/core/session/pupilStore'
import { isCopy } from '@/core/storage/remember'
import { showToast } from '@/platform/dialogs'
import { pickReviewBook, type ReviewBook, reviewBooks } from './reviewBooks'
import { reviewPlanApi } from './reviewPlanApi'
import type { ReviewArticle, ReviewDay, ReviewPlanReply } from './answers'

/** Holds the id of the book that was chosen or begun last, whatever its name says. */
const CHOSEN_BOOK = 'reviewIndex'
const START_PAUSE = 500
const RESET_PAUSE = 800

const weekdays = ['星期天', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六']

export type PlanDialog = 'start' | 'reset' | 'incomplete' | 'future'

export interface PlanDay extends ReviewDay {
  articles: ReviewArticle[]
  today: boolean
  /** Lies before today. */
  previous: boolean
  weekLabel: string
}

function daysOf(plans: ReviewDay[], today: string, isOld: boolean): PlanDay[] {
  const place = plans.findIndex(({ date }) => date === today)
  return plans.map((day, index) => ({
    ...day,
    articles: day.articles ?? [],
    today: day.date === today,
    // The server leaves today out only when all is over. An old list just doesn't know of a day without texts.
    previous: place < 0 ? !isOld || day.date < today : index < place,
    weekLabel: weekdays[day.week] ?? '',
  }))
}

const noPlan = {
  days: [] as PlanDay[],
  /** There is no network, and these are the ticks of the last visit. */
  isOld: false,
  status: '' as ReviewPlanReply['status'] | '',
  doneDays: 0,
  percent: undefined as number | undefined,
}

/** The thirty days in which the texts of a book are learnt by heart and gone over. */
export function createReviewPlan({
  user = currentUser,
  api = reviewPlanApi,
  memory = choices as Pick<typeof choices, 'getRaw' | 'setRaw'>,
  current = readBookHistory,
} = {}) {
  const state = shallowReactive({
    loading: false,
    /** The pupil begins the plan, or begins anew. */
    writing: false,
    failure: '',
    /** 0 tells how it works, 1 lists the days. */
    tab: 1,
    books: [] as ReviewBook[],
    index: 0,
    /** The stage whose books can be chosen. */
    stage: 1,
    /** The choice of books is open. */
    popup: false,
    modal: '' as PlanDialog | '',
    ...noPlan,
  })
  const session = new PageSession(user)
  let query: Record<string, string> = {}

  const selectedBook = computed(() => state.books[state.index])
  const running = computed(() => state.status === 'started' || state.status === 'finished')

  /** What is under way concerns nobody any more. */
  function reset(): void {
    session.reset()
    Object.assign(state, { writing: false, failure: '', modal: '', popup: false })
  }

  function choose(index: number): void {
    state.index = index
    state.stage = selectedBook.value?.stage_id || 1
  }

  /** Only a book that was picked here or whose plan runs: one that was just looked at would still stand here next term. */
  const keep = (book: ReviewBook) => memory.setRaw(CHOSEN_BOOK, book.book_id)

  async function loadBooks(isWanted: () => boolean): Promise<void> {
    const stages = await api.books()
    if (!isWanted()) return
    state.books = reviewBooks(stages)
    choose(pickReviewBook(state.books, { stored: memory.getRaw(CHOSEN_BOOK), query, current: current() }))
  }

  async function fetch(): Promise<void> {
    const viewer = user()
    if (!viewer) return
    if (!state.books.length) await loadPage(state, session, loadBooks, '获取书本数据失败')
    const book = selectedBook.value
    if (!book) return
    await loadPage(state, session, async (isWanted) => {
      const reply = await api.list(viewer.userid, book.book_id)
      if (!isWanted()) return
      if (!reply) throw new Error('获取背诵计划失败')
      if (reply.status === 'started') keep(book)
      const isOld = isCopy(reply)
      const days = daysOf(reply.plans, isOld ? today() : reply.today, isOld)
      Object.assign(state, { days, isOld, status: reply.status, doneDays: reply.done_days ?? 0, percent: reply.done_percent })
    }, '获取背诵计划失败')
  }

  async function show(): Promise<void> {
    await fetch()
  }

  function hide(): void {
    reset()
  }

  /** Begins the plan, or begins it anew, once the pupil has said so in the dialog. */
  async function write(kind: 'start' | 'reset'): Promise<void> {
    const viewer = user()
    const book = selectedBook.value
    if (!session.visible || !viewer || !book || state.writing || state.modal !== kind) return
    if (kind === 'reset' && state.status === 'not-start') return void (state.modal = '')
    const view = session.capture()
    state.writing = true
    // Before the call, whose answer may be lost.
    keep(book)
    try {
      await (kind === 'start' ? api.start(viewer.userid, book.book_id) : api.reset(viewer.userid, book.book_id))
      if (!session.valid(view)) return
      // The old ticks go at once: the answer with the new ones may never come.
      Object.assign(state, noPlan, { modal: '' })
      if (kind === 'reset') showToast({ title: '已重置' })
      session.later(() => void fetch(), kind === 'start' ? START_PAUSE : RESET_PAUSE)
    }
    catch (error) {
      if (!session.valid(view)) return
      const isReset = kind === 'reset'
      showToast({ title: messageOf(error, isReset ? '重置失败' : '开启失败'), ...(isReset && { duration: 2500 }) })
      // Only the answer may have been lost.
      void fetch()
    }
    finally {
      if (session.valid(view)) state.writing = false
    }
  }

  function openReport({ record_id }: ReviewArticle): void {
    if (!record_id) return showToast({ title: '报告数据缺失' })
    void navigate('navigateTo', { url: '/pkgReading/pages/reciteScore/index', params: { scoreid: record_id, channel: 'roda', from: 1 } })
  }

  return withSession(session, {
    state,
    selectedBook,
    running,
    show,
    hide,
    fetch,
    write,

    load(value: Record<string, string>): void {
      query = value
    },

    forget(): void {
      Object.assign(state, noPlan)
    },

    select(index: number): void {
      const book = state.books[index]
      if (!book) return
      keep(book)
      state.popup = false
      if (index === state.index) return
      reset()
      Object.assign(state, noPlan)
      choose(index)
      void fetch()
    },

    open(kind: 'start' | 'reset'): void {
      if (selectedBook.value && !state.writing) state.modal = kind
    },
    close(): void {
      if (!state.writing) state.modal = ''
    },

    /** Recites a text of that day, or shows how it went. */
    read(article: ReviewArticle, dayIndex: number): void {
      const { days, status } = state
      const day = days[dayIndex]
      const book = selectedBook.value
      if (!session.visible || !user() || !book || !day || !status || status === 'not-start') return
      if (article.is_done) return openReport(article)
      if (!day.today && !day.previous) return void (state.modal = 'future')
      // What was recited without a network has no tick yet.
      const isBehind = !state.isOld && days.slice(0, dayIndex).some(({ articles }) => articles.some(({ is_done }) => !is_done))
      if (isBehind) return void (state.modal = 'incomplete')
      void navigate('navigateTo', {
        url: '/pkgReading/pages/recite/index',
        params: { id: article.id, day: day.day, group: 'extra', channel: 'roda', book_id: book.book_id },
      })
    },

    share: () => ({
      title: '必背课文轻松记，复习考试不丢分 - Voxbell',
      path: '/pkgLiteracy/pages/reviewClass/index',
      params: { bookId: selectedBook.value?.book_id ?? '' },
    }),
  }) satisfies PageModel & Record<string, unknown>
}
