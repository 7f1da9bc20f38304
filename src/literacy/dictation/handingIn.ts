import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import type { dictationApi, DictationRecord } from './dictationApi'

type Id = number | string

export interface HandingInParts {
  api: Pick<typeof dictationApi, 'store' | 'statistic'>
  user(): Pick<UserRecord, 'userid'> | null
  /** Tells the study plan that its task is done. */
  vacation(task: string, recordId: Id): Promise<unknown>
}

const ignore = () => {}

/**
 * Brings a finished dictation to its report. It is stored once, however often the report has to be asked for, and
 * what the pupil left half way (the screen was locked, a call came in) is taken up again with `resume`.
 */
export function createHandingIn({ api, user, vacation }: HandingInParts, session: PageSession, page: 'dictationOnline' | 'dictationOffline') {
  const state = shallowReactive({ saving: false })
  let stored: { userid: Id, recordId: Promise<string> } | null = null
  let isUnderWay = false
  let isReported = false

  async function store(record: DictationRecord, plan: string): Promise<string> {
    const recordId = String((await api.store(record))?.record_id || '')
    if (!recordId) throw new Error('生成失败')
    // Whoever signed in meanwhile has earned nothing here.
    if (user()?.userid === record.userid) {
      if (plan) vacation(plan, recordId).catch(ignore)
      api.statistic(record.userid).catch(ignore)
    }
    return recordId
  }

  function storeOnce(record: DictationRecord, plan: string): Promise<string> {
    if (stored?.userid === record.userid) return stored.recordId
    const attempt = stored = { userid: record.userid, recordId: store(record, plan) }
    attempt.recordId.catch(() => {
      if (stored === attempt) stored = null
    })
    return attempt.recordId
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
      stored = null
      isUnderWay = isReported = false
    },

    hide(): void {
      state.saving = false
    },

    async finish(record: DictationRecord, plan: string): Promise<void> {
      const view = session.capture()
      state.saving = isUnderWay = true
      try {
        const recordId = await storeOnce(record, plan)
        if (session.valid(view)) await openReport(recordId)
      }
      catch (error) {
        if (!session.valid(view)) return
        isUnderWay = false
        showToast({ title: messageOf(error, '请求失败') })
      }
      finally {
        if (session.valid(view)) state.saving = false
      }
    },
  }
}
