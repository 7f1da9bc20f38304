import { computed, shallowReactive } from 'vue'
import { dropLoad, loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { currentUser } from '@/core/session/currentUser'
import { choices } from '@/core/session/pupilStore'
import type { StorageService } from '@/core/storage/service'
import { showModal, showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { HomeworkItem, JoinApplyRecord } from '@/study/classes/teachRecords'
import { homeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { isNoticeDue } from '../tasks/dailyNotice'
import type { HomeworkGroupStore } from '../tasks/groupStore'
import { dayOf, flattenStudentClassrooms, groupHomeworkByNotice, type HomeworkGroup, isSameRow, type LevelPlanCard, type StudentClassRow, toLevelPlanCard } from './homeworkGroups'

interface Parts {
  teach: Pick<TeachApi, 'getStudents' | 'getHomeworkPage' | 'getLevelPlans'>
  isPartner(): boolean
  storage: Pick<StorageService, 'getRaw' | 'remove' | 'getCache' | 'setMark'>
  groups: Pick<HomeworkGroupStore, 'save'>
  /** Whether the family follows the account that tells of new homework. */
  isFollowing(): Promise<boolean>
  /** The family is about to follow it: the next look asks again. */
  forgetFollowing(): void
  showFollowAccount(): void
  openNoticeArticle(): void
  openFamilyApp(): Promise<void>
}

const ROWS = 30
/** So many cards fill a screen. */
const FULL_SCREEN = 6
const MOST_AUTO_LOADS = 20
const FAILED = '加载失败，请重试'
const JUST_JOINED = 'is_show_invite_pop'
/** Whose tasks the family looked at last on this device. */
const LAST_CHILD = 'homework_child'
const A_SCHOOL_YEAR = 365 * 24 * 60 * 60 * 1000

const page = (name: string) => `/pkgHomework/pages/${name}/index`

const idsOf = (groups: ReadonlyMap<string, HomeworkGroup>) => [...groups.values()].flatMap(({ jobs }) => jobs.map(({ id }) => id))

/** The homework of the account's children, class by class. */
export function createClassHomework(parts: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    classes: [] as StudentClassRow[],
    tab: 0,
    groups: new Map<string, HomeworkGroup>(),
    plans: [] as LevelPlanCard[],
    loading: false,
    loaded: false,
    finished: false,
    failure: '',
    subscribeBanner: false,
    subscribeOpen: false,
    familyOpen: false,
  })
  const selected = computed(() => state.classes[state.tab])
  const cards = computed(() => state.plans.length + state.groups.size)

  /** The class that the link names, and perhaps children in it, until it has been found. */
  let wantedClass = ''
  let wantedChildren = ''
  let announcedNotice = ''
  let classCode = ''
  let nextPage = 1
  /** A day's tasks may go on in the next piece of the list. A practice that still lacks some could pass for done, so they wait for that. */
  let waiting: HomeworkItem[] = []
  let autoLoads = 0
  /** In this showing it has been asked who sits in which class. */
  let areClassesKnown = false
  /** Somebody has just joined a class, and isn't in the list yet. */
  let hasJoined = false
  let hasLedOn = false
  let lacksNotices = false

  function resetList(): void {
    nextPage = 1
    waiting = []
    autoLoads = 0
    Object.assign(state, { groups: new Map(), plans: [], loaded: false, finished: false, failure: '' })
  }

  async function open(url: string, params?: QueryValues): Promise<boolean> {
    return session.visible && (await navigate('navigateTo', { url, params })).status !== 'failed'
  }

  /** To how the family's application stands, or to where it finds a class. Whoever comes back from there stays on the list. */
  async function leadOn(application?: JoinApplyRecord): Promise<void> {
    if (hasLedOn) return
    hasLedOn = true
    hasLedOn = application
      ? await open(page('joinClassAudit'), { record_id: application.id, code: classCode, from: 'class_homework' })
      : await open(page('classJoin'), classCode ? { class_code: classCode } : undefined)
  }

  /** A link may lead to another class than the one that was applied for. */
  const isMeant = ({ class_id }: JoinApplyRecord) => !wantedClass || !class_id || String(class_id) === wantedClass

  /** Most links name the class only, in which siblings may sit, and some not even that. */
  function findWanted(rows: readonly StudentClassRow[]): StudentClassRow | undefined {
    const inClass = rows.filter(row => !wantedClass || String(row.classId) === wantedClass)
    const named = inClass.filter(({ nickname }) => `、${wantedChildren}、`.includes(`、${nickname}、`))
    const meant = named.length ? named : inClass
    const lastChild = choices.getCache(LAST_CHILD)
    const found = meant.find(({ studentId }) => studentId === lastChild) ?? meant[0]
    if (named.length) remember(found!)
    return found
  }

  /** Only an open list can tell who is new in it. */
  function findNewcomer(rows: readonly StudentClassRow[]): StudentClassRow | undefined {
    if (!hasJoined || !state.classes.length) return
    const newcomer = rows.find(row => !state.classes.some(known => isSameRow(row, known)))
    if (newcomer) remember(newcomer)
    return newcomer
  }

  /** An open list stays with its child, if need be in another of its classes. */
  const findAgain = (rows: readonly StudentClassRow[], before: StudentClassRow) =>
    rows.find(row => isSameRow(row, before)) ?? rows.find(({ studentId }) => studentId === before.studentId)

  const remember = ({ studentId }: StudentClassRow) => choices.setMark(LAST_CHILD, studentId, A_SCHOOL_YEAR)

  async function refresh(): Promise<void> {
    await loadPage(state, session, async (isWanted) => {
      const answer = await parts.teach.getStudents({ class_code: classCode })
      if (!isWanted()) return
      areClassesKnown = true
      const rows = flattenStudentClassrooms(answer?.list)
      const before = selected.value
      const found = findNewcomer(rows) ?? (wantedClass || !before ? findWanted(rows) : findAgain(rows, before))
      hasJoined = false
      const isMissing = !!wantedClass && !found
      if (found) wantedClass = ''
      Object.assign(state, { classes: rows, tab: found ? rows.indexOf(found) : Math.max(0, Math.min(state.tab, rows.length - 1)) })
      if (!rows.length) {
        resetList()
        await leadOn(answer?.apply_records?.find(isMeant))
        if (isWanted()) state.loaded = true
        return
      }
      if (isMissing) void leadOn()

      const isSame = isSameRow(before, selected.value)
      if (!isSame) resetList()
      await loadList(isWanted, isSame && state.loaded)
    }, FAILED)
  }

  /** All pages from the first wanted one on; a return to the page asks for every page again that was shown. */
  async function fetchPages(row: StudentClassRow, first: number, last: number) {
    const items: HomeworkItem[] = []
    const wanted = { classroom_id: row.classroomId, student_id: row.studentId, rows: ROWS, counts_from: await homeworkHandIn.dates(row.memberId) }
    for (let number = first; ; number++) {
      const { list = [], has_more } = await parts.teach.getHomeworkPage({ ...wanted, page: number }) ?? {}
      items.push(...list)
      const finished = !has_more || !list.length
      if (finished || number >= last) return { items, last: number, finished }
    }
  }

  /** True when something new has come. */
  function showTasks({ items, last, finished }: Awaited<ReturnType<typeof fetchPages>>, isFirst: boolean): boolean {
    const shown = new Set(idsOf(state.groups))
    const known = isFirst ? new Map<string, HomeworkGroup>() : state.groups
    const before = isFirst ? [] : waiting
    const ids = new Set([...idsOf(known), ...before.map(({ id }) => id)])
    const fresh = items.filter(({ id }) => !ids.has(id) && ids.add(id))
    const all = [...before, ...fresh]
    const openDay = !finished && fresh.length > 0 && dayOf(all.at(-1)!)
    waiting = all.filter(item => dayOf(item) === openDay && !shown.has(item.id))
    Object.assign(state, { groups: groupHomeworkByNotice(all.filter(item => !waiting.includes(item)), known), loaded: true, finished })
    nextPage = last + 1
    return fresh.length > 0
  }

  async function loadList(isWanted: () => boolean, again = false): Promise<void> {
    const row = selected.value!
    const first = again ? 1 : nextPage
    // The plans stand above the tasks: if these came first, they would be pushed down under a finger.
    const [tasks, plans] = await Promise.allSettled([
      fetchPages(row, first, again ? Math.max(1, nextPage - 1) : first),
      first > 1 ? null : parts.teach.getLevelPlans({ teach_product_id: 1, classroom_id: row.classroomId, student_id: row.studentId }),
    ])
    if (!isWanted()) return
    if (first === 1 && plans.status === 'fulfilled') state.plans = (plans.value?.list ?? []).map(toLevelPlanCard)
    const hasMore = tasks.status === 'fulfilled' && showTasks(tasks.value, first === 1)
    if (tasks.status === 'rejected' || (plans.status === 'rejected' && !cards.value)) {
      state.groups = groupHomeworkByNotice(waiting, state.groups)
      waiting = []
    }
    for (const answer of [tasks, plans]) if (answer.status === 'rejected') throw answer.reason
    if (state.finished || !hasMore || cards.value >= FULL_SCREEN || autoLoads >= MOST_AUTO_LOADS) return
    autoLoads++
    session.later(() => isWanted() && void more(), 100)
  }

  async function more(): Promise<void> {
    if (selected.value && !state.finished) await loadPage(state, session, loadList, FAILED)
  }

  async function checkFollowing(): Promise<void> {
    if (!session.visible || parts.isPartner()) return
    const view = session.capture()
    const isFollowing = await parts.isFollowing().catch(() => true)
    if (!session.valid(view) || parts.isPartner()) return
    lacksNotices = !isFollowing
    // A list that stands there isn't pushed down: that waits for the next showing.
    if (isFollowing || !cards.value) state.subscribeBanner = lacksNotices
    if (!isFollowing && isNoticeDue(parts.storage, currentUser()?.userid)) state.subscribeOpen = true
  }

  async function show(): Promise<void> {
    if (Number(parts.storage.getRaw(JUST_JOINED)) === 1) {
      parts.storage.remove(JUST_JOINED)
      state.familyOpen = hasJoined = true
    }
    state.subscribeBanner = lacksNotices
    await Promise.all([refresh(), checkFollowing()])
  }

  return withSession(session, {
    state,
    selected,
    cards,
    /** Place of the practice that the home page announced, among all cards; -1 as long as it isn't there. */
    announced: computed(() => {
      const place = [...state.groups.values()].findIndex(({ notice, status }) => notice === announcedNotice && status === '未完成')
      return place < 0 ? place : state.plans.length + place
    }),
    /** It is known that the teacher has published nothing. */
    isEmpty: computed(() => state.finished && !state.loading && !state.failure && !cards.value),

    load(query: Record<string, string>): void {
      wantedClass = query.class_id ?? ''
      wantedChildren = query.nickname ?? ''
      announcedNotice = query.notice ?? ''
      classCode = query.class_code ?? ''
    },
    show,
    hide(): void {
      areClassesKnown = false
      // Whoever comes back may have joined a class meanwhile.
      if (!state.classes.length) state.loaded = false
    },
    outlivesSession: 'restorable',
    forget(): void {
      hasJoined = hasLedOn = lacksNotices = false
      resetList()
      Object.assign(state, { classes: [], tab: 0, subscribeBanner: false, subscribeOpen: false, familyOpen: false })
    },
    channelChanged(): void {
      lacksNotices = false
      if (parts.isPartner()) Object.assign(state, { subscribeBanner: false, subscribeOpen: false })
      else void checkFollowing()
    },

    refresh,
    more,

    choose(index: number): void {
      const row = state.classes[index]
      if (!session.visible || index === state.tab || !row) return
      dropLoad(state)
      resetList()
      wantedClass = ''
      hasJoined = false
      state.tab = index
      remember(row)
      void (areClassesKnown ? more() : refresh())
    },

    join: () => open(page('classJoin')),
    settings: () => open(page('classSetting')),

    detail(key: string): void {
      const group = state.groups.get(key)
      const row = selected.value
      if (!session.visible || !group || !row) return
      parts.groups.save({
        homeworkIds: group.jobs.map(job => job.id),
        classroomId: row.classroomId,
        classId: row.classId,
        studentMemberId: row.memberId,
        studentId: row.studentId,
        notice: group.notice,
        group_status: group.status,
        format_end_at: group.formattedEndAt,
        nickname: state.classes.some(({ studentId }) => studentId !== row.studentId) ? row.nickname : undefined,
      })
      void open(page('classHomeworkDetail'))
    },

    plan(card: LevelPlanCard): void {
      if (!selected.value) return
      if (card.status === '已截止') void showModal({ content: '班级练习提交时间已截止，无法提交！', showCancel: false })
      else void open(page('summerPlanHomework'), { plan_id: card.id, student_id: selected.value.studentId })
    },

    official(): void {
      parts.forgetFollowing()
      parts.openNoticeArticle()
    },

    openSubscribe(): void {
      parts.forgetFollowing()
      state.subscribeOpen = false
      parts.showFollowAccount()
    },

    async family(): Promise<void> {
      state.familyOpen = false
      await parts.openFamilyApp().catch(() => showToast({ title: '小程序打开失败，请重试' }))
    },
  }) satisfies PageModel & Record<string, unknown>
}
