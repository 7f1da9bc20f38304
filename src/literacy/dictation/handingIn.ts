import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { waitingPage, type WaitingPage } from '@/study/outbox/outbox'
import type { dictationApi, DictationRecord } from './dictationApi'

type Id = number | string

export interface HandingInParts {
  api: Pick<typeof dictationApi, 'store' | 'statistic'>
  user(): Pick<UserRecord, 'userid'> | null
}

interface Attempt {
  userid: Id
  recordId: Promise<string>
  /** Tries at once, instead of after a while, to reach the server. */
  retry(): void
}

const FAILED = '请求失败'
const ignore = () => {}

/**
 * Brings a finished dictation to its report. It is stored once, however often the report has to be asked for. Without a
 * network the report follows by itself as soon as the record has arrived, and so it does for a pupil who was away meanwhile.
 */
export function createHandingIn({ api }: HandingInParts, session: PageSession, page: 'dictationOnline' | 'dictationOffline') {
  const state = shallowReactive({
    saving: false,
    /** The record waits for the network. */
    held: false,
  })
  let attempt: Attempt | null = null
  let latest = 0
  let isUnderWay = false
  let isReported = false
  let isCounted = false

  async function store(record: DictationRecord, plan: string, page: WaitingPage): Promise<string> {
    const storing = api.store(record, { page, errand: plan ? { task: plan } : undefined })
    // It counts for the day on which it was written, whenever it arrives.
    if (!isCounted) api.statistic(record.userid).catch(ignore)
    isCounted = true
    const recordId = String((await storing)?.record_id || '')
    if (!recordId) throw new Error('生成失败')
    return recordId
  }

  function beginAttempt(record: DictationRecord, plan: string): Attempt {
    const mine: Attempt = {
      userid: record.userid,
      retry: ignore,
      recordId: store(record, plan, waitingPage(session, (retry) => {
        mine.retry = retry
        if (attempt === mine) Object.assign(state, { saving: false, held: true })
      })),
    }
    mine.recordId.catch(() => {
      if (attempt !== mine) return
      attempt = null
      state.held = false
    })
    return mine
  }

  async function openReport(record_id: string): Promise<void> {
    const { status } = await navigate('navigateTo', { url: `/pkgLiteracy/pages/${page}Report/index`, params: { record_id, from: page } })
    if (status === 'failed') throw new Error('打开报告失败，请重试')
    isReported = true
    isUnderWay = false
  }

  return {
    state,
    /** The pupil has seen the report, so coming back means another dictation. */
    get isReported(): boolean {
      return isReported
    },
    /** The page was left before it was known how the handing in ended. */
    get isUnderWay(): boolean {
      return isUnderWay && !state.saving
    },

    /** Another dictation begins. */
    reset(): void {
      attempt = null
      latest++
      state.held = false
      isUnderWay = isReported = isCounted = false
    },

    hide(): void {
      state.saving = false
    },

    async finish(record: DictationRecord, plan: string): Promise<void> {
      const view = session.capture()
      const mine = ++latest
      const isCurrent = () => mine === latest && session.valid(view)
      state.saving = isUnderWay = true
      state.held = false
      try {
        if (attempt?.userid === record.userid) attempt.retry()
        else attempt = beginAttempt(record, plan)
        const recordId = await attempt.recordId
        state.held = false
        if (isCurrent()) await openReport(recordId)
      }
      catch (error) {
        if (!isCurrent()) return
        isUnderWay = false
        showToast({ title: messageOf(error, FAILED) })
      }
      finally {
        if (isCurrent()) state.saving = false
      }
    },
  }
}
