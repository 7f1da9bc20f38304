import { computed, shallowReactive } from 'vue'
import { urlBases } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { PointsService, TaskCompletionResult } from '@/core/points/service'
import { navigate, type NavigationResult } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import type { ReadingApi } from '@/reading/report/readingApi'
import type { ReadReport } from '@/reading/report/records'
import { renderAssessedText } from '@/study/text/assessedText'

/** What sets a programme's reports apart. */
export interface ExtraReportOptions<Report extends ReadReport> {
  /** Others look at it. */
  shared: boolean
  taskSlug: string
  isShowGoods: boolean
  /** Reports opened from here greet the new score; an empty text stands for the reading page. */
  encouragementFrom: string
  likeFrom: string
  sourcePage: string
  normalize?(answer: Report): Report
  share(report: Report | null, scoreId: string): PageShareSpec
  /** The viewer takes the text up. */
  challenge(report: Report): Promise<NavigationResult> | void
}

interface Parts<Report extends ReadReport> {
  user(): UserRecord | null
  stopAudio(): void
  api: { readReport(params: { record_id: string, from_user_id: number | string }): Promise<Report | null>, like: ReadingApi['like'] }
  points: Pick<PointsService, 'completeTask'>
  storage: Pick<StorageService, 'getRaw' | 'setRaw'>
  track(event: string, data: Record<string, unknown>): unknown
}

const SENIOR_SCHOOL = 3
const PRAISED_FROM = 80
/** From these scores on the spoken tip is a praise, by level of difficulty. */
const tipPraisesFrom = (level = 1) => level >= 2 ? 85 : 90
/** Under this key stands the last report that was rewarded: a browser that reloads the page opens it as fresh as before. */
const REWARDED = 'rewarded_report'

/** The report on a reading of one of the programmes. */
export function createExtraReport<Report extends ReadReport>(options: ExtraReportOptions<Report>, parts: Parts<Report>) {
  const { user, api, points, storage } = parts
  const session = new PageSession(user)
  const state = shallowReactive({
    scoreId: '',
    from: '',
    visible: false,
    loading: false,
    failure: '',
    record: null as Report | null,
    audioUrl: '',
    tipUrl: '',
    encouragement: '' as '' | 'high' | 'low',
    reward: null as TaskCompletionResult | null,
    standards: false,
    liking: false,
  })
  /** The reading has just ended, and it was this pupil's. */
  let isFresh = false
  let owner = user()?.userid

  const isValidId = () => /^\d+$/.test(state.scoreId) && Number(state.scoreId) > 0

  async function completeTask(): Promise<void> {
    const key = [user()?.userid, state.scoreId, options.taskSlug].join(':')
    if (!isFresh || options.shared || storage.getRaw(REWARDED) === key) return
    isFresh = false
    const operation = session.captureOperation()
    const reward = await points.completeTask({ taskSlug: options.taskSlug, isShowGoods: options.isShowGoods }).catch(() => null)
    if (reward?.is_complete) storage.setRaw(REWARDED, key)
    if (session.validOperation(operation)) state.reward = reward
  }

  /** A new score is greeted once, by a picture and a voice. */
  async function greet(record: Report): Promise<void> {
    const isGreeted = !options.shared && state.from === options.encouragementFrom
    const score = record.SuggestedScore ?? 0
    if (isGreeted) state.tipUrl = `${urlBases.cos}/yw-static/mp3/read-tips-00${score >= tipPraisesFrom(record.level_info?.level) ? 1 : 2}.mp3`
    await completeTask()
    if (isGreeted && session.visible && state.record === record && !state.reward?.is_popup && record.chapter?.stage_id !== SENIOR_SCHOOL) {
      state.encouragement = score >= PRAISED_FROM ? 'high' : 'low'
    }
  }

  const fetchReport = () => loadPage(state, session, async (isWanted) => {
    const viewer = user()
    if (!viewer) return
    if (!isValidId()) throw new Error('记录已失效')
    const answer = await api.readReport({ record_id: state.scoreId, from_user_id: viewer.userid })
    if (!isWanted()) return
    if (!answer || (options.shared && !answer.user)) throw new Error('报告数据缺失')
    const record = options.normalize?.(answer) ?? answer
    Object.assign(state, { record, audioUrl: record.audio_url ?? '' })
    void greet(record)
  }, '加载失败')

  function clear(): void {
    parts.stopAudio()
    Object.assign(state, { record: null, audioUrl: '', tipUrl: '', encouragement: '', reward: null, failure: '', loading: false, liking: false })
  }

  return {
    state,
    shared: options.shared,
    analysis: computed(() => renderAssessedText(state.record?.chapter, { words: state.record?.wordscore, chosen: state.record?.read_sections })),

    load(query: Record<string, string>): void {
      Object.assign(state, { scoreId: query.scoreid ?? '', from: query.from ?? '' })
      isFresh = query.assessment_done === '1' && isValidId()
    },
    async show(): Promise<void> {
      session.show()
      state.visible = true
      if (!state.record) await fetchReport()
    },
    hide(): void {
      session.hide()
      parts.stopAudio()
      Object.assign(state, { visible: false, loading: false, standards: false, encouragement: '', tipUrl: '', liking: false })
    },
    dispose: () => session.dispose(),
    identityChanged(): void {
      if (owner === user()?.userid) return
      if (owner !== undefined) isFresh = false
      owner = user()?.userid
      session.reset()
      clear()
      if (session.visible) void fetchReport()
    },

    async like(): Promise<void> {
      const { record } = state
      const viewer = user()
      if (!session.visible || !viewer || !record || record.is_like || state.liking) return
      const token = session.capture()
      state.liking = true
      void parts.track('en_likes', { click: (record.like_count ?? 0) + 1, source_page: options.sourcePage })
      try {
        await api.like({ userid: viewer.userid, record_id: record._id, from: options.likeFrom })
        if (session.valid(token) && state.record === record) state.record = { ...record, is_like: true, like_count: (record.like_count ?? 0) + 1 }
      }
      catch {
        if (session.valid(token)) showToast({ title: '点赞失败，请重试' })
      }
      finally {
        if (session.valid(token)) state.liking = false
      }
    },

    share: () => options.share(state.record, state.scoreId),
    async challenge(): Promise<void> {
      if (!session.visible || !state.record) return
      parts.stopAudio()
      await options.challenge(state.record)
    },
    home: () => navigate('switchTab', { url: '/pages/index/index' }),
  } satisfies PageModel & Record<string, unknown>
}

export type ExtraReportModel<Report extends ReadReport = ReadReport> = ReturnType<typeof createExtraReport<Report>>
