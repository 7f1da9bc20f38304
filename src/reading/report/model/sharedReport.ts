/*
 * Keeps the state and the actions of a report that is opened by somebody else. `load` copies the
 * link's query into the state, `show` has the record fetched, and its fields then replace the
 * blank ones. Liking, challenging and sharing work on that same state. `forget` blanks the report
 * but leaves the scoreId from the link, so the next `show` can fetch it again.
 */
import { reactive } from 'vue'
import { type BannerTarget, openBookBanner } from '@/core/adverts/targets'
import { DeadEnd } from '@/core/api/errors'
import { loadQuietly, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { normalizeAvatar } from '@/core/profile/avatar'
import { goBack } from '@/core/router/router'
import { pageStack } from '@/platform/pages'
import type { ReadReport, ReciteReport, ReportKind, ReportOwnerCard } from '../records'
import type { ReportPage, ReportTools } from './context'
import { readingFields, recitationFields } from './fields'
import { reportCard } from './journeys'
import { isRecordId, practiceGroup, reportKinds } from './kinds'
import { likeReport } from './like'

/** What a link carries that was made without a record. */
const NO_RECORD = ['', 'undefined', 'null']
const HOME = '/pages/index/index'

/**
 * A function, so that each call brings a new `sections` array. It leaves out what the link
 * supplies, such as scoreId and level, because `forget` assigns it over the state and would
 * otherwise wipe them.
 */
const noReport = () => ({
  loaded: false,
  /** It couldn't be fetched. */
  failure: '',
  score: null as number | null,
  accuracy: 0,
  fluency: 0,
  completion: 0,
  chapterName: '',
  group: '',
  bookId: 0,
  bookName: '',
  levelTitle: '',
  levelDesc: '',
  audioUrl: '',
  /** Orders of the paragraphs that were read; none for the whole text. */
  sections: [] as number[],
  isUnfinished: false,
  owner: null as ReportOwnerCard | null,
  recordId: '',
  likes: 0,
  liked: false,
  liking: false,
})

const ownerOf = (user: ReportOwnerCard): ReportOwnerCard => ({ ...user, avatar: normalizeAvatar(user) })

/**
 * Gives null or undefined when the report or its reader is missing, which `fetchReport` turns into
 * a failure.
 */
function shownReading(report: ReadReport | null) {
  return report?.user && { ...readingFields(report), owner: ownerOf(report.user) }
}

/**
 * Needs both the record and whoever recited it; null leads to the same failure as for a reading.
 */
function shownRecitation(report: ReciteReport | null) {
  if (!report?.recite_record || !report.recite_user) return null
  return { ...recitationFields(report._id, report.recite_record, report.article), owner: ownerOf(report.recite_user) }
}

type SharedReportTools = Pick<ReportTools, 'api' | 'storage' | 'navigate' | 'showToast' | 'track'>

/** Somebody's reading or recitation, as others see it: they may like it, and take up the challenge. */
export function createSharedReport(kind: ReportKind, page: Pick<ReportPage, 'user' | 'stopAudio'>, tools: SharedReportTools) {
  const { api, storage, navigate, showToast, track } = tools
  const traits = reportKinds[kind]
  const session = new PageSession(page.user)
  /** To the page on which a recital was found. What a link has opened leads home. */
  const goesBack = kind === 'recite' && pageStack.value.length > 1
  const state = reactive({
    scoreId: '', homeworkId: '', channel: '', chapterId: 0, level: 0,
    ...noReport(),
    /** The scoring standards are shown. */
    standards: false,
  })

  const model = withSession(session, {
    state,
    goesBack,
    // A number that is missing or can't be parsed becomes 0. `challenge` refuses a chapterId of 0
    // and hands over a level of 0 as 1.
    load(query: Record<string, string | undefined>): void {
      const number = (name: string) => Number(query[name]) || 0
      Object.assign(state, {
        scoreId: query.scoreid ?? '',
        homeworkId: query.homework_id ?? '',
        channel: query.channel ?? '',
        chapterId: number('chapter_id'),
        level: number('level'),
      })
    },
    async show(): Promise<void> {
      if (!session.visible) return
      // `loaded` is set together with the fetched fields, so coming back to a finished report
      // fetches nothing, while an unfinished one is tried again.
      if (!state.loaded) await model.fetchReport()
    },
    hide(): void {
      page.stopAudio()
      state.standards = false
    },
    forget(): void {
      session.reset()
      Object.assign(state, noReport())
    },

    async fetchReport(): Promise<void> {
      const user = page.user()
      if (!session.visible || !user) return
      // Checked first: a link made without a record leads home, and only an id of the wrong form
      // gets the failure below.
      if (NO_RECORD.includes(state.scoreId)) return void navigate('switchTab', { url: HOME })
      if (!isRecordId(state.scoreId)) {
        // The failure must be noted before the toast, which takes its text from the state.
        noteFailure(state, new DeadEnd('记录已失效'))
        return showToast({ title: state.failure })
      }
      await loadQuietly(state, session, async (isWanted) => {
        const query = { record_id: state.scoreId, from_user_id: user.userid }
        const fields = kind === 'read' ? shownReading(await api.readReport(query)) : shownRecitation(await api.reciteReport(query))
        // A late answer is dropped here, before it can be judged incomplete or overwrite the
        // state.
        if (!isWanted()) return
        if (!fields) throw new Error('报告数据缺失')
        Object.assign(state, fields, { loaded: true })
      }, '报告加载失败')
    },

    like: () => likeReport({ kind, state, session, page, tools: { api, showToast, track } }, traits.sharedPage),

    /** The viewer reads the same paragraphs at the same level. */
    async challenge(): Promise<void> {
      if (!session.visible) return
      if (!state.loaded) return showToast({ title: '报告加载中，请稍候' })
      // The id may stem from the link, where 1.5 or -3 parse as numbers too, so only a positive
      // whole one passes.
      if (!Number.isSafeInteger(state.chapterId) || state.chapterId <= 0) return showToast({ title: '课文信息已失效，请返回重试' })
      page.stopAudio()
      // Stored before navigating, so that it is there when the practice page opens. For a
      // recitation the spread of `false` adds nothing and only the paragraphs are handed over; an
      // empty list stands for the whole text.
      storage.setRaw(traits.handOverKey, { ...(kind === 'read' && { level: state.level || 1 }), read_sections: [...state.sections] })
      await navigate('navigateTo', { url: traits.practicePage, params: { id: state.chapterId, group: practiceGroup(state.group) } })
    },
    back(): void {
      page.stopAudio()
      if (goesBack) void goBack()
      else void navigate('switchTab', { url: HOME })
    },
    // Without an appid there is nowhere to go, so the audio plays on.
    banner(target: BannerTarget): void {
      if (!target.appid) return
      page.stopAudio()
      void openBookBanner(state.bookId, target)
    },
    share: () => reportCard(kind, state),
  })
  return model
}
