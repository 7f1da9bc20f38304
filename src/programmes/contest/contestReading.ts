import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { reporter } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { showToast } from '@/platform/dialogs'
import type { PracticeProfile } from '@/reading/practice/options'
import { ReadingPractice } from '@/reading/practice/practice'
import { usePracticePage } from '@/reading/practice/usePracticePage'
import { readService } from '@/study/lessons'
import { buildReadRecord } from '@/study/lessons/readRecord'
import { waitingPage } from '@/study/outbox/outbox'
import { dailyChallengeApi } from './dailyChallengeApi'

const PAGE = '/pkgActivity/pages/dailyReading/index'
const RESULT = '/pkgActivity/pages/dailyReadingResult/index'

const profile: PracticeProfile = {
  fullText: true,
  isolatedPreferences: true,
  manualReport: true,
  reportPath: RESULT,
  reportFrom: false,
  sharePath: '/pkgActivity/pages/dailyReadScoreShare/index',
}

/** Makes the finished reading the pupil's contest entry and opens its result. */
export function createSubmission(practice: ReadingPractice, {
  user = currentUser,
  api = dailyChallengeApi as Pick<typeof dailyChallengeApi, 'submit'>,
  open = (recordId: number) => navigate('navigateTo', { url: RESULT, params: { scoreid: recordId } }),
  count = (userid: number | string): Promise<unknown> => readService.statistic(userid),
} = {}) {
  const ui = shallowReactive({
    busy: false,
    /** Sends the entry again that couldn't be sent yet. */
    retry: null as (() => void) | null,
  })
  const session = new PageSession(user)
  /** This record is an entry already, though its result didn't open. */
  let submitted = 0
  let owner: number | string | undefined

  async function submit(): Promise<void> {
    const { state, isLast, article } = practice
    const userid = user()?.userid
    if (!state.visible || !userid || ui.busy || state.phase !== 'done' || !state.recordId || !isLast) return
    const token = session.captureOperation()
    const isWanted = () => session.validOperation(token)
    const { recordId, score, reportDuration } = state
    owner = userid
    ui.busy = true
    try {
      if (recordId !== submitted) {
        await api.submit({ id: article!.id, score, seconds: reportDuration, record_id: recordId }, waitingPage(session, (retry) => { ui.retry = isWanted() ? retry : null }))
        if (!isWanted()) return
        submitted = recordId
      }
      if (!state.visible) return
      const { status } = await open(recordId)
      if (!isWanted() || status !== 'success') return
      count(userid).catch((error: unknown) => reporter.report({ userid, error, page: PAGE, scene: 'soe' }))
      practice.reset()
    }
    catch (error) {
      if (isWanted() && state.visible) showToast({ title: messageOf(error, '提交失败，请重试') })
    }
    finally {
      if (isWanted()) Object.assign(ui, { busy: false, retry: null })
    }
  }

  /** What was on its way concerns another page or pupil from now on. */
  function forget(): void {
    session.reset()
    submitted = 0
    Object.assign(ui, { busy: false, retry: null })
  }

  return {
    ui,
    submit,
    forget,
    /** An ended session takes nobody's entry away: who signs in next decides whose it was. */
    identityChanged(): void {
      const userid = user()?.userid
      if (userid && userid !== owner) forget()
    },
  }
}

/** The page on which a pupil reads the whole text of a contest. */
export function useContestReading() {
  const page = usePracticePage({
    mode: 'read',
    route: PAGE,
    noticeDuration: 4000,
    create(options) {
      const practice: ReadingPractice = new ReadingPractice({
        ...options,
        service: readService,
        profile,
        plansTakeStoredScore: true,
        recordParams: (context, result) => ({ ...buildReadRecord(context, result), memberid: undefined }),
      })
      return practice
    },
  })
  const { practice } = page
  const submission = createSubmission(practice)

  return {
    ...page,
    ui: submission.ui,
    submit: submission.submit,

    load({ id = '', group, vacation_plan = '' }: Record<string, string>): void {
      // Homework, plans and challenges that the address might name too have no say here.
      page.load({ id, group: group || 'extra', vacation_plan })
    },
    async show(): Promise<void> {
      await page.show()
      // Whatever level the pupil reads at elsewhere, all contestants read at the same.
      practice.state.level = 1
    },
    async identityChanged(): Promise<void> {
      submission.identityChanged()
      await page.identityChanged()
      practice.state.level = 1
    },
    dispose(): void {
      submission.forget()
      page.dispose()
    },

    /** Reads everything once more, into a new record. */
    repeat(): void {
      if (submission.ui.busy) return
      practice.reset()
      void practice.start()
    },
  }
}
