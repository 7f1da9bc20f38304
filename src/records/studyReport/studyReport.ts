/*
 * Holds the state of a one-day report and the ways that lead on from it. `load` takes the date,
 * the sharer and the key from the page's query, and `show` then fetches the statistic once for
 * them. Whose report it is decides the rest: links to records and the way single records open
 * differ between the pupil's own report and a shared one. Sharing passes on the key that came with
 * the answer, not the one that was received.
 */
import { computed, shallowReactive } from 'vue'
import type { ApiClient } from '@/core/api/client'
import { miniPrograms } from '@/core/config/settings'
import { WeChatBridge } from '@/core/external/bridge'
import { formatDate } from '@/core/page/calendar'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { appendQuery, type QueryValues } from '@/core/router/url'
import { api } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { PageShareSpec } from '@/core/share/builder'
import { LEARNING_RECORDS, routeOfRecord } from '../actionRecord'
import type { RecordKind } from '../answers'
import type { DailyStatistic, Dictation, HeardText, ScoredRecord } from './answers'

type Id = number | string

class DailyStatisticApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async query(userid: Id, date: string, share_key?: string): Promise<DailyStatistic> {
    return (await this.client.request('/api/product/user/statistic/date', { userid, date, share_key })).data ?? {}
  }
}

const PATH = '/pkgStudy/pages/studyReport/index'
const MINUTE = 60_000

/**
 * It needs a name of its own: inside `createStudyReport` the parameter `api` hides the imported
 * client, and a default value cannot refer to the parameter it fills.
 */
const dailyStatisticApi = new DailyStatisticApi(api)

/** The report of one day, the pupil's own or one that somebody shared. */
export function createStudyReport({
  user = currentUser,
  api = dailyStatisticApi as Pick<DailyStatisticApi, 'query'>,
  now = () => new Date(),
  open = navigate,
} = {}) {
  // Only the top level is reactive, so `data` has to be replaced as a whole; a change inside it
  // would not redraw the page.
  const state = shallowReactive({ date: '', data: {} as DailyStatistic, loaded: false, loading: false, failure: '' })
  const session = new PageSession(user)
  let sharer = ''
  let receivedKey: string | undefined

  // Without an id in the query the report is that of the current user, looked up anew at each
  // call.
  const userid = (): Id | undefined => sharer || user()?.userid
  // Compared as text, because the query gives '7' where the user may hold the number 7.
  const isOwn = () => String(userid()) === String(user()?.userid)

  /** As the date came: "2025-3-5" is the 5th of 3月. */
  const dateLabel = computed(() => {
    // The parts are taken as they stand, so '2026-03-05' keeps its zeros: 2026年03月05日.
    const [year, month, day] = state.date.split('-')
    return `${year}年${month}月${day}日`
  })

  // Every begun minute counts: 60,001 ms give 2, and a missing duration gives 0.
  const minutes = computed(() => Math.ceil((state.data.online_duration ?? 0) / MINUTE))

  async function show(): Promise<void> {
    const id = userid()
    if (!id || state.loaded) return
    // `loaded` is set together with the data and only on success, so a failed report is fetched
    // again on the next showing. An answer that is no longer wanted is dropped.
    await loadPage(state, session, async (isWanted) => {
      const data = await api.query(id, state.date, receivedKey)
      if (isWanted()) Object.assign(state, { data, loaded: true })
    }, '加载失败，请重试')
  }

  const go = (url: string, params: QueryValues) => void open('navigateTo', { url, params })
  const shareParams = () => ({ date: state.date, userid: userid(), share_key: state.data.share_key })

  return withSession(session, {
    state,
    dateLabel,
    minutes,
    show,

    // Comes before `show`, which reads all three values. A missing date means today.
    load(query: Record<string, string>): void {
      state.date = query.date || formatDate(now())
      sharer = query.userid ?? ''
      receivedKey = query.share_key
    },

    forget(): void {
      // The date, the sharer and the key stay, so the next showing fetches the same report again.
      Object.assign(state, { data: {}, loaded: false })
    },

    /** Others see a pupil's dictations on a page of their own. */
    openRecord(record: ScoredRecord | HeardText | Dictation, action: RecordKind): void {
      // The two defaults stand before the record, so its own values win; `action` stands after it
      // and replaces any that the record carries.
      const route = routeOfRecord({ like_count: 0, record_id: '', ...record, action }, isOwn())
      if (route) void open('navigateTo', route)
    },

    /** The records of the same day, and of whoever the report tells. */
    openLearningRecords: (t: 'read' | 'recite' | 'listen') => go(LEARNING_RECORDS, { t, datetime: state.date, ...!isOwn() && { share_userid: userid(), share_key: state.data.share_key } }),

    /** Our mini program shows the same report, with videos. */
    openStrategies: () => WeChatBridge.openMiniProgram({ appId: miniPrograms.product.appId, path: appendQuery(PATH, shareParams()) }).catch(() => {}),

    share: (): PageShareSpec => ({ title: `我的学习报告（${state.date}），欢迎围观！`, path: PATH, params: shareParams() }),
  }) satisfies PageModel & Record<string, unknown>
}
