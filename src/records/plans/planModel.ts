import { shallowReactive } from 'vue'
import { textbookCatalog } from '@/core/books'
import { readBookHistory } from '@/core/books/history'
import { bookCoverUrl } from '@/core/books/textbook'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { api as client, storage as deviceStorage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { choices as pupilChoices } from '@/core/session/pupilStore'
import type { PageShareSpec } from '@/core/share/builder'
import type { StorageService } from '@/core/storage/service'
import { showModal, showToast } from '@/platform/dialogs'
import { BOOK_KEPT } from '@/study/plans/summerPlan'
import { PlanApi } from './planApi'
import type { PlanInfo } from './answers'
import { choosePlanBook, filterPlanBooks, type PlanBook, type PlanStage, withoutNewMark } from './planBooks'
import { type PlanKind, PlanKinds, type PlanTab } from './planKinds'
import { buildPlanWeeks, type PlannedTask, type PlanWeek } from './planWeeks'
import { resolvePlanTaskRoute, storedToken } from './taskRoutes'

interface PlanSelection {
  week_index: number
  /** -1 when all days are closed. */
  day_index: number
}

const OPEN = 1
const OVER = 2

const DAY = 24 * 60 * 60 * 1000
const WEEK = 7 * DAY
const READING_TIME = 2000

/** Practices look here for the task that was opened last. Summer plans have no such practice. */
const HAND_OVERS: Partial<Record<PlanKind, string>> = { winter: 'vacation_plan', final: 'final_review_vacation_plan' }

const indexWithin = (value: unknown, count: number) => Math.max(0, Math.min(Math.trunc(Number(value)) || 0, count - 1))

interface PlanOptions {
  kind: PlanKind
  userid?(): unknown
  api?: Pick<PlanApi, 'books' | 'query'>
  storage?: Pick<StorageService, 'setMark'>
  choices?: Pick<StorageService, 'getCache' | 'setMark'>
  status?: number
}

/** A timetable of small tasks for one textbook, week by week and day by day. */
export function createPlanModel({
  kind,
  userid = () => currentUser()?.userid,
  api = new PlanApi(client, textbookCatalog, userid),
  storage = deviceStorage,
  choices = pupilChoices,
  status = PlanKinds[kind].status,
}: PlanOptions) {
  const config = PlanKinds[kind]
  const state = shallowReactive({
    loading: false,
    menu: 'preview_plan' as PlanTab,
    book: null as PlanBook | null,
    stages: [] as PlanStage[],
    /** Null until the server has told how far the pupil is. */
    info: null as PlanInfo | null,
    weeks: [] as PlanWeek[],
    /** What `weeks` holds is the server's answer, even if it is nothing. */
    answered: false,
    /** Indexes of what is open; no day is at -1. */
    week: 0,
    day: 0,
    picker: false,
    rule: false,
    /** Why the textbooks or the plan didn't come. */
    failure: '',
  })
  const session = new PageSession(() => null)
  let wantedBook = ''
  let isChosen = false
  let isTellingEnd = false

  function dropPlan(): void {
    session.reset()
    Object.assign(state, { weeks: [], answered: false, failure: '' })
  }

  function takeBook(book: PlanBook, { stage, stage_id }: PlanStage): void {
    const name = book.show_book_name || book.show_book || book.book_name
    state.book = { ...book, stage, stage_id, book_img: bookCoverUrl(book.book_id), show_book_name: kind === 'final' ? withoutNewMark(name) : name }
    choices.setMark(config.bookKey, state.book, BOOK_KEPT)
  }

  async function loadBooks(isWanted: () => boolean): Promise<void> {
    const catalog = await api.books()
    if (!isWanted()) return
    state.stages = filterPlanBooks(catalog, kind)
    const choice = choosePlanBook(state.stages, catalog, wantedBook, state.book?.book_id)
    if (choice) takeBook(choice.book, choice.stage)
    isChosen = !!choice
  }

  /** The textbooks come first: one of them has the plan. */
  async function refresh(): Promise<void> {
    // A guest's textbook would be taken for the choice of whoever signs in.
    if (!userid()) return
    if (!isChosen) await loadPage(state, session, loadBooks, '教材加载失败，请重试')
    const { book } = state
    if (!isChosen || !book) return
    await loadPage(state, session, async (isWanted) => {
      const info = await api.query(kind, book.book_id, state.menu)
      if (!isWanted()) return
      Object.assign(state, { info, weeks: buildPlanWeeks(info, kind), answered: true })
      openWhereLeft()
    })
  }

  const selectionKey = () => `${config.selectKey}:book_id=${state.book?.book_id}`

  function openWhereLeft(): void {
    const { week_index, day_index } = choices.getCache<Partial<PlanSelection>>(selectionKey()) ?? {}
    const week = indexWithin(week_index, state.weeks.length)
    Object.assign(state, { week, day: day_index === -1 ? -1 : indexWithin(day_index, state.weeks[week]?.days.length ?? 0) })
  }

  function choose(week: number, day: number): void {
    Object.assign(state, { week, day })
    const selection: PlanSelection = { week_index: week, day_index: day }
    if (state.book) choices.setMark(selectionKey(), selection, WEEK)
  }

  /** Says that the plan is closed, and leads home even if nobody answers. */
  function leadHome(): void {
    session.later(() => void navigate('switchTab', { url: '/pages/index/index' }), READING_TIME)
    // The dialog of an earlier showing may still stand there.
    if (isTellingEnd) return
    isTellingEnd = true
    const content = status === OVER ? '活动已结束，即将跳转首页' : '活动还未开始，即将跳转首页'
    void showModal({ title: '提示', content, showCancel: false }).then(() => { isTellingEnd = false })
  }

  const model = withSession(session, {
    kind,
    config,
    isOpen: status === OPEN,
    state,

    get currentDays() {
      return state.weeks[state.week]?.days ?? []
    },

    load({ book_id = '', type = '' }: Record<string, string>): void {
      if (type in config.tabs) state.menu = type as PlanTab
      state.book = choices.getCache<PlanBook>(config.bookKey)
      if (kind === 'final') wantedBook = book_id || (state.book ? '' : String(readBookHistory()?.book_id ?? ''))
    },

    async show(): Promise<void> {
      if (status !== OPEN) return leadHome()
      await refresh()
    },

    hide(): void {
      Object.assign(state, { rule: false, picker: false })
    },

    forget(): void {
      dropPlan()
      state.info = null
    },

    selectBook(book: PlanBook, stage: PlanStage): void {
      if (!session.visible || status !== OPEN) return
      dropPlan()
      Object.assign(state, { info: null, picker: false })
      takeBook(book, stage)
      void refresh()
    },

    menu(tab: PlanTab): void {
      if (tab === state.menu) return
      state.menu = tab
      // Each of the winter plan's tabs has tasks of its own.
      if (kind !== 'winter' || status !== OPEN) return
      dropPlan()
      void refresh()
    },

    week(index: number): void {
      if (state.weeks[index]) choose(index, 0)
    },

    day(index: number): void {
      if (model.currentDays[index]) choose(state.week, index === state.day ? -1 : index)
    },

    open(task: PlannedTask): void {
      const { book } = state
      if (!session.visible || status !== OPEN || !book || (kind !== 'final' && task.is_done)) return
      const route = resolvePlanTaskRoute(kind, task, book)
      if (!route) return showToast({ title: '跳转失败，请联系管理员' })
      const handOver = HAND_OVERS[kind]
      // The page that opens learns of the task only from here, so it has to arrive, also on a full device.
      if (handOver) storage.setMark(handOver, storedToken(task), DAY)
      void navigate('navigateTo', route)
    },

    share(): PageShareSpec {
      const title = {
        winter: `我已坚持预习${state.info?.days ?? 0}天啦，快来一起预习，咱们寒假共同进步！`,
        summer: '我已开启暑假预习计划，快来一起预习，咱们暑假共同进步！',
        final: '语文期末复习无从下手？这份计划直接照做！',
      }[kind]
      return { title, path: `/pkgStudy/pages/${config.page}/index`, imageUrl: config.share }
    },
  }) satisfies PageModel & Record<string, unknown>
  return model
}

export type PlanModel = ReturnType<typeof createPlanModel>
