import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { plainMessageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { PointsService, TaskCompletionResult } from '@/core/points/service'
import { navigate, type NavigationResult } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import { createShareFollowUp } from '@/reading/report/model/followUp'
import { createGreeting, encouragementFor, spokenTip } from '@/reading/report/model/greeting'
import { isRecordId } from '@/reading/report/model/kinds'
import { createTaskCompletion } from '@/reading/report/model/taskCompletion'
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
  /** Where to go when the record exists no more, or never did. Otherwise the page says so. */
  leave?(): unknown
}

interface Parts<Report extends ReadReport> {
  user?: () => UserRecord | null
  stopAudio(): void
  api: { readReport(params: { record_id: string, from_user_id: number | string }): Promise<Report | null>, like: ReadingApi['like'] }
  points: Pick<PointsService, 'completeTask'>
  storage: Pick<StorageService, 'getRaw' | 'setRaw'>
  track(event: string, data: Record<string, unknown>): unknown
}

/** The report on a reading of one of the programmes. */
export function createExtraReport<Report extends ReadReport>(options: ExtraReportOptions<Report>, parts: Parts<Report>) {
  const { user = currentUser, api } = parts
  const session = new PageSession(user)
  const state = shallowReactive({
    scoreId: '',
    from: '',
    loading: false,
    failure: '',
    record: null as Report | null,
    audioUrl: '',
    tipUrl: '',
    encouragement: '' as '' | 'high' | 'low',
    reward: null as TaskCompletionResult | null,
    standards: false,
    /** The ways to share it are offered. */
    shareMenu: false,
    sharing: false,
    liking: false,
  })
  const tasks = createTaskCompletion(parts)
  const greeting = createGreeting(state, session)
  const followUp = createShareFollowUp({ state, session })
  /** The reading has just ended, and it was this pupil's. */
  let isFresh = false
  let isGreeted = false

  /** Asked for as soon as the report is opened: whoever leaves before it is there has earned the points all the same. */
  function askForReward(): Promise<TaskCompletionResult | null> | null {
    const userid = user()?.userid
    const { taskSlug, isShowGoods } = options
    return isFresh && !options.shared && userid ? tasks.complete({ userid, scoreId: state.scoreId, taskSlug, isShowGoods }) : null
  }

  /** A new score is greeted once, by a voice, points and a picture. Whoever left meanwhile is greeted on coming back. */
  async function greet(): Promise<void> {
    const { record } = state
    if (!record || isGreeted || options.shared) return
    const isWelcome = state.from === options.encouragementFrom
    const tip = isWelcome ? spokenTip(record.SuggestedScore, record.level_info?.level) : ''
    const encouragement = isWelcome ? encouragementFor(record.SuggestedScore, record.chapter?.stage_id) : ''
    if (await greeting.begin(askForReward(), tip, encouragement)) isGreeted = true
  }

  const fetchReport = () => loadPage(state, session, async (isWanted) => {
    const viewer = user()
    if (!viewer) return
    // Some apps write the missing id of a broken link out.
    if (options.shared && options.leave && ['', 'undefined'].includes(state.scoreId)) return void options.leave()
    if (!isRecordId(state.scoreId)) throw new DeadEnd('记录已失效')
    const answer = await api.readReport({ record_id: state.scoreId, from_user_id: viewer.userid })
    if (!isWanted()) return
    if (!answer && options.leave) return void options.leave()
    if (!answer || (options.shared && !answer.user)) throw new Error('报告数据缺失')
    const record = options.normalize?.(answer) ?? answer
    Object.assign(state, { record, audioUrl: record.audio_url ?? '' })
    void greet()
  }, '加载失败')

  return withSession(session, {
    state,
    shared: options.shared,
    analysis: computed(() => renderAssessedText(state.record?.chapter, { words: state.record?.wordscore, chosen: state.record?.read_sections })),

    load(query: Record<string, string>): void {
      Object.assign(state, { scoreId: query.scoreid ?? '', from: query.from ?? '' })
      isFresh = query.assessment_done === '1' && isRecordId(state.scoreId)
    },
    async show(): Promise<void> {
      followUp.wait()
      void askForReward()
      await (state.record ? greet() : fetchReport())
    },
    hide(): void {
      parts.stopAudio()
      Object.assign(state, { standards: false, shareMenu: false, sharing: false })
      greeting.hide()
    },
    forget(): void {
      followUp.drop()
      greeting.forget()
      session.reset()
      isFresh = isGreeted = false
      Object.assign(state, { record: null, audioUrl: '', failure: '', liking: false })
    },

    /** The stars stand there. */
    landed: greeting.land,

    async like(): Promise<void> {
      const { record } = state
      const viewer = user()
      if (!session.visible || !viewer || !record || record.is_like || state.liking) return
      // A heart that was given stays, also if the viewer has looked away meanwhile.
      const gift = session.captureOperation()
      const view = session.capture()
      state.liking = true
      void parts.track('en_likes', { click: (record.like_count ?? 0) + 1, source_page: options.sourcePage })
      try {
        await api.like({ userid: viewer.userid, record_id: record._id, from: options.likeFrom })
        if (session.validOperation(gift)) state.record = { ...record, is_like: true, like_count: (record.like_count ?? 0) + 1 }
      }
      catch (error) {
        if (session.valid(view)) showToast({ title: plainMessageOf(error, '点赞失败，请重试') })
      }
      finally {
        if (session.validOperation(gift)) state.liking = false
      }
    },

    share: () => options.share(state.record, state.scoreId),
    /** The messaging app is about to open, */
    beginSharing: followUp.begin,
    /** and has answered. */
    endSharing: followUp.end,
    async challenge(): Promise<void> {
      if (!session.visible || !state.record) return
      parts.stopAudio()
      await options.challenge(state.record)
    },
    home: () => navigate('switchTab', { url: '/pages/index/index' }),
  }) satisfies PageModel & Record<string, unknown>
}
