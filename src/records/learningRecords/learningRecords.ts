import { computed, shallowReactive } from 'vue'
import { ApiError, DeadEnd, isRefusal } from '@/core/api/errors'
import { daysFrom, formatDate, parseDate } from '@/core/page/calendar'
import { messageOf, plainMessageOf } from '@/core/messageOf'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { StudySummary } from '@/core/profile/answers'
import { navigate } from '@/core/router/router'
import { analytics } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { PageShareSpec } from '@/core/share/builder'
import { showToast } from '@/platform/dialogs'
import { LEARNING_RECORDS, likeSourceOf, routeOfRecord } from '../actionRecord'
import type { ActionRecord, ActionRecordGroup, FamilyMember, RecordKind } from '../answers'
import type { PosterUser } from '../poster/paintLearningPoster'
import { type Id, learningRecordsApi } from './learningRecordsApi'

/** There are no records before the day after this one. */
const BEFORE_ALL = '2024-05-31'
const MINUTE = 60_000
const HOURS_FROM = 6000

export interface ShownUser extends PosterUser { userid: Id }

/** What the server says tells more than "请重试" only where it refuses: trying again is of no use then. */
const worthTelling = (error: unknown) => error instanceof ApiError && !isRefusal(error) ? undefined : error

const minutesOf = (duration: unknown): number => Math.ceil((Number(duration) || 0) / MINUTE)

/** What a pupil studied, day by day: the own records, a family member's, or those of somebody who shared them. */
export function createLearningRecords({
  user = currentUser,
  api = learningRecordsApi,
  now = () => new Date(),
  open = navigate,
  likeReported = (click: number) => void analytics.report('en_likes', { click, source_page: LEARNING_RECORDS.slice(1) }, { reportSourcePage: false }),
} = {}) {
  const state = shallowReactive({
    /** Whose records are shown. */
    current: null as ShownUser | null,
    /** It couldn't be found out whose they are, or they weren't shared. */
    failure: '',
    /** They were opened from somebody's card and can only be looked at. */
    shared: false,
    members: [] as FamilyMember[],
    summary: null as StudySummary | null,
    date: '',
    today: '',
    min: BEFORE_ALL,
    max: '',
    /** Days on which something was studied. */
    marks: {} as Record<string, boolean>,
    groups: [] as ActionRecordGroup[],
    /** How the day's records are coming along. */
    records: 'loading' as 'loading' | 'ready' | 'failed',
    /** Why they didn't come. */
    recordsFailure: '',
    tab: '' as RecordKind | '',
    /** Asks the list to show this group. Always a new object, so that the same group can be asked for again. */
    into: null as { key: RecordKind } | null,
    /** The record under which the button for deleting it stands. */
    deleteId: null as Id | null,
    sharePopup: false,
    memberPopup: false,
  })
  const session = new PageSession(user)
  let query: Record<string, string> = {}
  let wantedTab = ''
  let areMembersKnown = false
  let markedRange: [first: string, last: string] | null = null
  let shownDay = ''
  /** Records stand under the server's days. */
  let serverDay = ''
  const beginRecords = session.latest()
  const beginMarks = session.latest()

  // What the pupil just did holds, whatever an answer says that was on its way already.
  const removed = new Set<Id>()
  const liked = new Set<Id>()
  const busy = new Set<string>()

  const isSelf = computed(() => !!state.current && String(user()?.userid) === String(state.current.userid))

  const counters = computed(() => {
    const { study_days = 0, online_duration, today_online_duration, today_record_count = 0 } = state.summary ?? {}
    const total = minutesOf(online_duration)
    const counts = [
      { label: '累积打卡', count: study_days, unit: '天' },
      { label: '累计时长', ...total < HOURS_FROM ? { count: total, unit: '分' } : { count: Math.floor(total / 60), unit: '时' } },
      { label: '今日时长', count: minutesOf(today_online_duration), unit: '分' },
      { label: '今日记录', count: today_record_count, unit: '条' },
    ]
    return state.summary ? counts : counts.map(counter => ({ ...counter, count: '–' }))
  })

  function ownCard(): ShownUser | null {
    const own = user()
    return own && { userid: own.userid, nickname: String(own.name || own.nickname || ''), avatar: own.avatar ?? '' }
  }

  /** The page may stay open overnight. Until the server has told its day, the device's has to do. */
  function turnDay(): void {
    const today = parseDate(serverDay) ?? now()
    state.today = formatDate(today)
    state.max = formatDate(daysFrom(today, 1))
  }

  /** Whoever has chosen no day goes along: in Europe, what was read at breakfast would else be missing. */
  function followServer(day = ''): void {
    const hasChosen = !!parseDate(query.datetime) || state.date !== state.today
    serverDay = day
    turnDay()
    if (hasChosen || state.date === state.today) return
    state.date = state.today
    void loadRecords()
  }

  function showUser(current: ShownUser | null, shared = false): void {
    session.reset()
    Object.assign(state, { current, shared, summary: null, groups: [], marks: {}, records: 'loading', tab: '', deleteId: null, memberPopup: false })
    shownDay = ''
    turnDay()
    const asked = parseDate(query.datetime)
    state.date = asked ? formatDate(asked) : state.today
  }

  function applyGroups(groups: ActionRecordGroup[]): void {
    state.groups = groups
      .map(group => ({
        ...group,
        records: group.records
          .filter(({ id }) => !removed.has(id))
          .map(record => liked.has(record.record_id) ? { ...record, like_count: Math.max(1, record.like_count), is_like: true } : record),
      }))
      .filter(({ records }) => records.length)
  }

  function chooseTab(key: string): void {
    const group = state.groups.find(group => group.key === key) ?? state.groups[0]
    state.tab = group?.key ?? ''
    state.into = group ? { key: group.key } : null
  }

  /** Came with the card, and lets others than the family in. */
  const receivedKey = () => state.shared ? query.share_key : undefined

  /** Of records that nobody shared, or too long ago, only the reason is shown. */
  function isTurnedAway(error: unknown): boolean {
    if (!state.shared || !(error instanceof ApiError) || error.code !== 403) return false
    session.reset()
    state.current = null
    noteFailure(state, error)
    return true
  }

  async function loadSummary(userid: Id): Promise<void> {
    const view = session.capture()
    try {
      const summary = await api.summary(userid, receivedKey())
      if (!session.valid(view)) return
      state.summary = summary
      followServer(summary.today)
    }
    catch (error) {
      if (session.valid(view) && !isTurnedAway(error)) showToast({ title: messageOf(worthTelling(error), '加载失败请重试') })
    }
  }

  async function loadMarks(): Promise<void> {
    if (!state.current || !markedRange) return
    const isWanted = beginMarks()
    // Without its marks the calendar still works.
    const dates = await api.dates(state.current.userid, ...markedRange, receivedKey()).catch(() => null)
    if (dates && isWanted()) state.marks = Object.fromEntries(dates.map(date => [date, true]))
  }

  async function loadRecords(): Promise<void> {
    const { current, date } = state
    if (!current) return
    const isSameDay = shownDay === date
    if (!isSameDay) Object.assign(state, { groups: [], tab: '', into: null })
    shownDay = date
    Object.assign(state, { records: 'loading', deleteId: null })
    const isCurrent = beginRecords()
    try {
      const groups = await api.records(current.userid, date, receivedKey())
      if (!isCurrent()) return
      applyGroups(groups)
      state.records = 'ready'
      const before = state.tab
      const isStill = isSameDay && !wantedTab && state.groups.some(({ key }) => key === before)
      // Coming back to the page doesn't move the list.
      if (!isStill) chooseTab(wantedTab || before)
      wantedTab = ''
    }
    catch (error) {
      if (!isCurrent() || isTurnedAway(error)) return
      const recordsFailure = messageOf(worthTelling(error), '获取失败请重试')
      Object.assign(state, { records: 'failed', recordsFailure })
      showToast({ title: recordsFailure })
    }
  }

  async function loadMembers(): Promise<void> {
    if (areMembersKnown) return
    const view = session.captureOperation()
    const members = await api.family().catch(() => null)
    if (!members || !session.validOperation(view)) return
    state.members = members
    areMembersKnown = true
  }

  async function refresh(): Promise<void> {
    if (!state.current) return
    await Promise.all([loadSummary(state.current.userid), loadMarks(), loadRecords()])
  }

  async function show(): Promise<void> {
    turnDay()
    if (!user()) return
    if (!state.current) {
      const shared = query.share_userid
      await loadPage(state, session, async (isWanted) => {
        const current = shared ? await api.user(shared).catch((error) => { throw worthTelling(error) }) : ownCard()
        if (!isWanted()) return
        if (!current) throw new DeadEnd('用户不存在')
        showUser(current, !!shared)
      }, '加载失败请重试')
      if (!state.current) return
    }
    void loadMembers()
    await refresh()
  }

  function hide(): void {
    Object.assign(state, { sharePopup: false, memberPopup: false, deleteId: null })
  }

  /** Each thing is only done once at a time, however often it is tapped. */
  async function once(what: string, work: () => Promise<void>, done: () => void, failure: string): Promise<void> {
    if (busy.has(what)) return
    busy.add(what)
    const view = session.capture()
    try {
      await work()
      done()
    }
    catch (error) {
      if (session.valid(view)) showToast({ title: plainMessageOf(error, failure) })
    }
    finally {
      busy.delete(what)
    }
  }

  const canDelete = () => session.visible && !state.shared && isSelf.value

  return withSession(session, {
    state,
    isSelf,
    counters,
    show,
    hide,
    refresh,
    loadRecords,

    load(received: Record<string, string>): void {
      query = received
      wantedTab = received.t ?? ''
    },

    fallback: '加载失败请重试',

    forget(): void {
      showUser(null)
      state.members = []
      areMembersKnown = false
    },

    /** The calendar shows other days. */
    rangeChanged(first: string, last: string): void {
      markedRange = [first, last]
      void loadMarks()
    },

    selectDate(date: string): void {
      if (date <= state.min || date >= state.max) return
      const wasOffline = state.records === 'failed'
      if (date === state.date && !wasOffline) return
      state.date = date
      // The counters and marks didn't come then either.
      void (wasOffline ? refresh() : loadRecords())
    },

    selectTab(key: string): void {
      state.deleteId = null
      if (state.groups.some(group => group.key === key)) chooseTab(key)
    },

    /** The pupil moved the list, which now shows this group. */
    scrolledTo(key: RecordKind | ''): void {
      state.deleteId = null
      if (key) state.tab = key
    },

    selectMember(userid: Id): void {
      const member = state.members.find(other => String(other.userid) === String(userid))
      if (!member) return
      showUser({ ...member })
      void refresh()
    },

    /** Leaves the records that somebody shared. */
    myRecords(): void {
      if (!user()) return
      delete query.share_userid
      showUser(ownCard())
      void refresh()
    },

    longPress(record: ActionRecord, kind: RecordKind): void {
      if (canDelete() && kind !== 'listen') state.deleteId = record.record_id
    },

    async remove({ id }: ActionRecord): Promise<void> {
      const own = user()
      if (!canDelete() || !own) return
      state.deleteId = null
      const view = session.capture()
      await once(`remove ${id}`, () => api.remove(own.userid, id), () => {
        removed.add(id)
        applyGroups(state.groups)
        if (!state.groups.some(({ key }) => key === state.tab)) chooseTab('')
        if (session.valid(view)) showToast({ title: '删除成功' })
      }, '删除失败')
    },

    async like(record: ActionRecord): Promise<void> {
      const own = user()
      if (!session.visible || !own || !likeSourceOf(record) || record.like_count) return
      await once(`like ${record.record_id}`, () => api.like(own.userid, record), () => {
        liked.add(record.record_id)
        applyGroups(state.groups)
        likeReported(record.like_count)
      }, '点赞失败')
    },

    openRecord(record: ActionRecord): void {
      const route = routeOfRecord(record, isSelf.value)
      if (route) void open('navigateTo', { ...route, success: () => { state.deleteId = null } })
    },

    /** The report of whoever's records are shown. */
    openReport(): void {
      const params = isSelf.value ? {} : { userid: state.current?.userid }
      void open('navigateTo', { url: '/pkgStudy/pages/learningReport/learningReport', params })
    },

    goHome: () => void open('switchTab', { url: '/pages/index/index' }),

    share(): PageShareSpec {
      const { current, date, summary } = state
      // A server that lets everybody in sends no key with it.
      if (current && !summary) {
        void loadSummary(current.userid)
        throw new Error('学习记录还没有加载好，请稍后再分享')
      }
      return { title: '快来看看我近期的学习成果吧~', path: LEARNING_RECORDS, params: { share_userid: current?.userid, datetime: date, share_key: summary?.share_key } }
    },
  }) satisfies PageModel & Record<string, unknown>
}

export type LearningRecordsModel = ReturnType<typeof createLearningRecords>
