import { computed, shallowReactive } from 'vue'
import { isChosen, readBookHistory } from '@/core/books/history'
import { plainMessageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { isCopy } from '@/core/storage/remember'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import { currentPlanDay, currentPlanWeek, type MorningReadApi } from './morningReadApi'
import type { MorningStatistic } from '@/home/shared/types'
import type { MorningArticle, MorningDayPlan, MorningWeek } from './answers'

interface Parts {
  api: Pick<MorningReadApi, 'morningPlan' | 'week' | 'statistic' | 'mark' | 'reset' | 'shareImage'>
  user?: () => UserRecord | null
  storage: Pick<StorageService, 'getRaw' | 'setRaw'>
}

export const MorningGradeNames = ['一年级', '二年级', '三年级', '四年级', '五年级', '六年级'] as const
/** From which score on a reading may count. */
export const RuleScores = [60, 70, 80, 90, 100] as const

const GRADE = 'morning-reading-grade-index'
const RULE = 'rule-score'
const DEFAULT_RULE = 80

function isGradeIndex(value: unknown): boolean {
  return value !== '' && value !== null && value !== undefined && Number.isInteger(Number(value)) && Number(value) >= 0 && Number(value) < MorningGradeNames.length
}

/** Seven days for three texts each of three kinds: what a grade reads aloud in the morning. */
export function createMorningPlan({ api, storage, user = currentUser }: Parts) {
  const session = new PageSession(user)
  const state = shallowReactive({
    grade: 0,
    tab: 'plan' as 'plan' | 'method',
    weeks: [] as MorningWeek[],
    /** -1 while none is open. */
    week: -1,
    day: -1,
    loading: false,
    /** What keeps the page covered. */
    busy: '',
    failure: '',
    summary: null as MorningStatistic | null,
    ruleScore: DEFAULT_RULE,
    /** The article that may be ticked off by hand. */
    markKey: '',
    popup: '' as '' | 'grade' | 'share' | 'rule' | 'reset',
    /** The head of the page is low. */
    collapsed: false,
  })
  const currentWeek = computed(() => state.weeks[state.week])
  let planTask = ''
  let shareImage = ''
  const beginWeek = session.latest()
  const beginRefresh = session.latest()
  const beginSummary = session.latest()
  /** The weeks that are as the server has them. What is finished in one may unlock others: then a new set begins. */
  let fresh = new Set<number>()
  /** Where the head of the page was touched. */
  let touched: number | undefined

  const gradeId = () => state.grade + 1

  function openWeek(index: number): void {
    Object.assign(state, { week: index, day: currentPlanDay(state.weeks[index]?.day_plans ?? []), markKey: '' })
  }

  async function loadPlan(): Promise<void> {
    const userid = user()?.userid
    if (!userid) return
    await loadPage(state, session, async (isWanted) => {
      const weeks = await api.morningPlan(userid, gradeId())
      if (!isWanted()) return
      state.weeks = weeks
      fresh = new Set(isCopy(weeks) ? [] : weeks.flatMap(({ day_plans }, index) => day_plans.length ? index : []))
      openWeek(currentPlanWeek(weeks))
      if (!weeks.length) throw new TypeError('no plan')
    }, '获取失败')
  }

  async function fetchWeek(index: number, isWanted: () => boolean): Promise<void> {
    const known = fresh
    const week = await api.week(user()!.userid, gradeId(), index + 1)
    if (!isWanted()) return
    // This answer may not know yet what was finished meanwhile.
    if (known !== fresh) return fetchWeek(index, isWanted)
    if (!week) throw new Error('no week')
    state.weeks = state.weeks.map((other, i) => i === index ? week : other)
    fresh.add(index)
  }

  async function loadWeek(index: number): Promise<void> {
    if (!session.visible || !user() || !state.weeks[index]) return
    const isWanted = beginWeek()
    state.busy = ''
    if (fresh.has(index)) return openWeek(index)
    state.busy = '加载中'
    try {
      await fetchWeek(index, isWanted)
      if (isWanted()) openWeek(index)
    }
    catch (error) {
      if (!isWanted()) return
      showToast({ title: plainMessageOf(error, '获取失败') })
      // Old ticks are better than none.
      if (index !== state.week && state.weeks[index]!.day_plans.length) openWeek(index)
    }
    finally {
      if (isWanted()) state.busy = ''
    }
  }

  /** A lock that may be gone by now is asked for before it is told: what was read without a network has no tick yet, and has unlocked nothing. */
  async function askAnew({ id }: MorningArticle, day: number): Promise<MorningArticle | undefined> {
    const view = session.capture()
    const { week } = state
    await loadWeek(week)
    if (!session.valid(view) || week !== state.week || !fresh.has(week)) return
    return state.weeks[week]!.day_plans.find(plan => plan.day === day)?.articles.find(article => article.id === id)
  }

  async function loadSummary(): Promise<void> {
    const userid = user()?.userid
    if (!userid) return
    const isWanted = beginSummary()
    const summary = await api.statistic(userid, gradeId()).catch(() => state.summary)
    if (isWanted()) state.summary = summary
  }

  async function loadShareImage(): Promise<void> {
    shareImage ||= await api.shareImage().catch(() => '')
  }

  /** Whatever the pupil is doing in the open week goes on. */
  async function refresh(): Promise<void> {
    if (!currentWeek.value) return void await begin()
    fresh = new Set()
    await Promise.all([fetchWeek(state.week, beginRefresh()).catch(() => {}), loadSummary()])
  }

  /** The page is covered while the server writes. True when it has, even if the page was left meanwhile. */
  async function write(title: string, task: () => Promise<unknown>, failure: string): Promise<boolean> {
    if (state.busy) return false
    const view = session.capture()
    const isWanted = () => session.valid(view)
    state.busy = title
    try {
      await task()
      return true
    }
    catch (error) {
      if (isWanted()) showToast({ title: plainMessageOf(error, failure) })
      // Only the answer may have been lost.
      void refresh()
      return false
    }
    finally {
      if (isWanted()) state.busy = ''
    }
  }

  function begin(): Promise<unknown> {
    fresh = new Set()
    return Promise.all([currentWeek.value ? loadWeek(state.week) : loadPlan(), loadSummary(), loadShareImage()])
  }

  function clear(): void {
    session.reset()
    Object.assign(state, { weeks: [], week: -1, day: -1, summary: null, busy: '', failure: '', markKey: '', popup: '' })
  }

  function setGrade(index: number): void {
    state.grade = index
    // A guest who follows a link has chosen nothing yet.
    if (user()) storage.setRaw(GRADE, index)
  }

  return withSession(session, {
    state,
    currentWeek,

    load(query: Record<string, string>): void {
      planTask = query.vacation_plan ?? ''
      const book = readBookHistory()
      const picked = storage.getRaw(GRADE)
      const own = Number(book?.grade_id) - 1
      // With a guessed textbook the home page can only guess the grade, too.
      const candidates = [...isChosen(book) ? [query.classIndex, picked] : [picked, query.classIndex], own]
      state.grade = Number(candidates.find(isGradeIndex) ?? 0)
      // Any other may be that of a friend, whose card names it, or of a guess.
      if (isChosen(book) && state.grade === own) setGrade(own)
      state.ruleScore = Number(storage.getRaw(RULE)) || DEFAULT_RULE
    },
    async show(): Promise<void> {
      await begin()
    },
    hide(): void {
      touched = undefined
      Object.assign(state, { busy: '', markKey: '', popup: '' })
    },
    forget: clear,
    fallback: '获取失败',

    loadPlan,
    /** Work has arrived late. */
    refresh,
    selectWeek(index: number): void {
      if (index !== state.week) void loadWeek(index)
    },
    touchStart(y: number): void {
      touched = y
    },
    /** Drawn up, or just tapped, the head of the page makes room for the plan; drawn down it comes back. */
    touchEnd(y: number): void {
      if (touched !== undefined) state.collapsed = y <= touched
      touched = undefined
    },
    toggleDay(index: number): void {
      state.day = state.day === index ? -1 : index
    },
    selectGrade(index: number): void {
      state.popup = ''
      if (!session.visible || !isGradeIndex(index)) return
      const isAnother = index !== state.grade
      setGrade(index)
      if (!isAnother) return
      clear()
      void begin()
    },
    selectRule(score: number): void {
      if (!session.visible || !RuleScores.includes(score as typeof RuleScores[number])) return
      Object.assign(state, { ruleScore: score, popup: '' })
      storage.setRaw(RULE, score)
    },
    toggle(popup: typeof state.popup): void {
      state.popup = state.popup === popup ? '' : popup
    },

    async read(article: MorningArticle, { day }: MorningDayPlan): Promise<void> {
      const week = currentWeek.value?.week
      if (!session.visible || !week) return
      const text = article.disabled && !fresh.has(state.week) ? await askAnew(article, day) : article
      if (!text) return
      if (text.disabled) {
        await session.ask({
          title: '请按计划先完成未读完的内容哦~',
          content: '337晨读计划根据科学的晨读记忆方法制定，按计划顺序朗读才能发挥最大的效果。',
          showCancel: false,
          confirmText: '我知道了',
        })
        return
      }
      const params = { id: article.id, week, day, vacation_plan: planTask, grade_id: gradeId() }
      void navigate('navigateTo', { url: '/pkgLiteracy/pages/reading/index', params })
    },

    articleKey: ({ day }: MorningDayPlan, { id }: MorningArticle): string => `${currentWeek.value?.week}_${day}_${id}`,
    async mark({ day }: MorningDayPlan, article: MorningArticle): Promise<void> {
      const userid = user()?.userid
      const week = currentWeek.value?.week
      if (!session.visible || !userid || !week || state.busy || article.disabled || article.is_done) return
      state.markKey = ''
      if (!await session.ask({ title: '提示', content: '确定要将这篇课文标记为已打卡吗？', confirmText: '打卡' })) return
      if (!await write('打卡中...', () => api.mark(userid, week, day, article.id), '打卡失败')) return
      fresh = new Set()
      await Promise.all([loadWeek(state.week), loadSummary()])
    },

    async reset(): Promise<void> {
      const userid = user()?.userid
      if (state.popup !== 'reset' || !userid) return
      const operation = session.captureOperation()
      if (!await write('加载中', () => api.reset(userid, gradeId()), '重置失败，请重试') || !session.validOperation(operation)) return
      // The old ticks go at once, also from a page that was left meanwhile: the answer with the new ones may never come.
      clear()
      if (session.visible) await begin()
    },

    share: () => ({
      title: `我已坚持晨读${state.summary?.done_day ?? 0}天，累计阅读${state.summary?.read_count ?? 0}篇文章，邀请你一起每日晨读！`,
      path: '/pkgLiteracy/pages/mornRead/index',
      params: { classIndex: state.grade },
      imageUrl: shareImage || undefined,
    }),
  }) satisfies PageModel & Record<string, unknown>
}

export type MorningPlanModel = ReturnType<typeof createMorningPlan>
