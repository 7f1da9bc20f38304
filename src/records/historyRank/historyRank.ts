/*
 * Holds the state of a page with a pupil's contest results: a growing list, a curve of its first
 * entries and a calendar of the days of taking part. load sets the pupil and the grade and has to
 * come before show, which fetches the first page or, on a return, just the calendar marks that are
 * still missing. more adds a page, and forget empties everything that was fetched but keeps whose
 * results were asked for. Answers that arrive after the session has changed are dropped.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { readBookHistory } from '@/core/books/history'
import { loadAppConfig } from '@/core/config/appConfig'
import { formatDate } from '@/core/page/calendar'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import { challengeRecordsApi, type Id } from './challengeRecordsApi'
import type { ContestResult, ContestSummary } from './answers'

const ON_CURVE = 5

/**
 * Gives 0 for anything but a positive whole number, such as 'x', '' or 2.5, so that the next
 * source can be tried with ||.
 */
const toPositiveId = (value: unknown): number => {
  const id = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0
  return Number.isSafeInteger(id) && id > 0 ? id : 0
}

export const levelNames = ['未上榜', '40-50名', '30-39名', '20-29名', '10-19名', '1-9名']

function levelOf(rank: number): number {
  // Written as a negation so that NaN and a missing rank also end up at 0.
  if (!(rank >= 1 && rank <= 50)) return 0
  // An index into levelNames: 23 gives 5 - 2 = 3, which is 20-29名. By the same sum 50 would give
  // 0, the step for no place, so it is handled apart.
  return rank === 50 ? 1 : 5 - Math.floor(rank / 10)
}

export const placeName = (rank: number): string => rank > 0 ? `第${rank}名` : '未上榜'

/** In two lines, for which a phone has room. */
function dayName(date: string): string[] {
  const [, month, day] = date.split('-')
  return [`${month}月`, `${day}日`]
}

/** A pupil's results in the daily reading contest of one grade. */
export function createHistoryRank({
  user = currentUser,
  api = challengeRecordsApi,
  book = readBookHistory,
  now = () => new Date(),
  config = loadAppConfig,
} = {}) {
  // Vue notices only assignments to the top level of this object, so list and marks are replaced
  // and not changed in place.
  const state = shallowReactive({
    today: formatDate(now()),
    list: [] as ContestResult[],
    summary: {} as ContestSummary,
    /** Days on which the pupil took part. */
    marks: {} as Record<string, boolean>,
    /** A first page was answered. */
    loaded: false,
    loading: false,
    /** Why the last page that was asked for didn't come. */
    failure: '',
    calendar: false,
  })
  const session = new PageSession(user)
  let wantedUser = ''
  let grade = 0
  let pages = 0
  let isComplete = false
  let areMarksKnown = false

  const userid = (): Id | undefined => wantedUser || user()?.userid

  const curve = computed(() => {
    const results = state.list.slice(0, ON_CURVE)
    return {
      days: results.map(({ date_at }) => dayName(date_at)),
      levels: results.map(({ rank }) => levelOf(rank)),
      places: results.map(({ rank }) => placeName(rank)),
    }
  })

  async function findGrade(): Promise<number> {
    const found = toPositiveId(book()?.grade_id) || toPositiveId((await config()).grade)
    if (!found) throw new DeadEnd('请先选择教材年级后重试')
    return found
  }

  async function more(): Promise<void> {
    const id = userid()
    if (!id || isComplete) return
    await loadPage(state, session, async (isWanted) => {
      // Needed before the marks as well, since both requests send it. Once found it is kept for
      // the later pages.
      grade ||= await findGrade()
      void loadMarks(id)
      const { list, summary } = await api.list(id, grade, pages + 1)
      if (!isWanted()) return
      // Counted only now, so a page that failed or came too late is asked for again under the same
      // number.
      pages++
      // Only an empty page is the last one: results may be missing from any other.
      isComplete = !list.length
      Object.assign(state, { summary, list: [...state.list, ...list], loaded: true })
    }, '加载失败，请重试')
  }

  async function loadMarks(id: Id): Promise<void> {
    if (areMarksKnown) return
    // Taken before the request, to tell afterwards whether the answer still belongs to the same
    // session.
    const view = session.capture()
    // Without them the calendar is only emptier.
    const dates = await api.dates(id, grade, state.today).catch(() => null)
    // The marks stay unknown here, so the next show or more tries again.
    if (!dates || !session.valid(view)) return
    state.marks = Object.fromEntries(dates.map(date => [date, true]))
    areMarksKnown = true
  }

  async function show(): Promise<void> {
    // The page may have been left open past midnight.
    state.today = formatDate(now())
    const id = userid()
    if (id) await (pages ? loadMarks(id) : more())
  }

  function hide(): void {
    state.calendar = false
  }

  return withSession(session, {
    state,
    curve,
    show,
    more,
    hide,

    load(query: Record<string, string>): void {
      wantedUser = query.userid ?? ''
      grade = toPositiveId(query.grade_id)
    },

    forget(): void {
      pages = 0
      isComplete = areMarksKnown = false
      Object.assign(state, { list: [], summary: {}, marks: {}, loaded: false, failure: '' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
