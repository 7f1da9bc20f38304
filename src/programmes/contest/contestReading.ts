import { today } from '@/core/page/calendar'
import { navigate } from '@/core/router/router'
import { showToast } from '@/platform/dialogs'
import type { PracticeProfile } from '@/reading/practice/options'
import { ReadingPractice } from '@/reading/practice/practice'
import { usePracticePage } from '@/reading/practice/usePracticePage'
import { readService } from '@/study/lessons'
import { buildReadRecord } from '@/study/lessons/readRecord'
import { ENTER_CONTEST, STORE_READING } from '@/study/outbox/paths'

const profile: PracticeProfile = {
  fullText: true,
  isolatedPreferences: true,
  manualReport: true,
  // Of several readings of a day the best one counts, so none does harm that nobody has looked at.
  recipients: ({ id }, day) => [{ path: ENTER_CONTEST, body: { id, day }, fromRecord: { score: 'score', seconds: 'duration', record_id: 'record_id' } }],
  reportPath: '/pkgActivity/pages/dailyReadingResult/index',
  reportFrom: false,
  sharePath: '/pkgActivity/pages/dailyReadScoreShare/index',
}

/** On its page, the text of a contest may stand until the next day. Then it can't be read anew any more, so what there is stays if it is of use. */
export class ContestPractice extends ReadingPractice {
  /** Why the contest has refused what stood there, perhaps because half of it is missing. The page forgets the reason with the next recording. */
  private refusal = ''

  override async createReport(): Promise<void> {
    await super.createReport()
    this.refusal = this.state.phase === 'done' ? this.state.reason : ''
  }

  private tellIfOver(wayOn: string): boolean {
    const isRefused = !!this.refusal && this.state.reason === this.refusal
    const isOver = this.state.day !== today() && !isRefused
    if (isOver) showToast({ title: `那天的挑战已经结束，${wayOn}` })
    return isOver
  }

  override async beginAnew(isSure?: boolean): Promise<boolean> {
    return !this.tellIfOver(this.isLast ? '可以提交这份报告' : '可以接着读完') && super.beginAnew(isSure)
  }

  override repeatUnscored(): void {
    // Of a long text only the part is read again.
    if (this.state.index > 0 || !this.tellIfOver('这次录音还在')) super.repeatUnscored()
  }
}

/** The page on which a pupil reads the whole text of a contest. */
export function useContestReading() {
  const page = usePracticePage({
    mode: 'read',
    route: '/pkgActivity/pages/dailyReading/index',
    noticeDuration: 4000,
    create: options => new ContestPractice({
      ...options,
      service: readService,
      storePath: STORE_READING,
      profile,
      plansTakeStoredScore: true,
      recordParams: context => ({ ...buildReadRecord(context), memberid: undefined }),
    }),
  })
  const { practice } = page
  const { state } = practice
  let grade = ''

  /** The page may have stood there since yesterday. What was begun by then still counts for that day. */
  function leaveIfOver(): boolean {
    const isOver = state.day !== today() && state.phase === 'ready'
    if (isOver && state.visible) {
      showToast({ title: '那天的挑战已经结束，来看看今天的吧' })
      void navigate('redirectTo', { url: '/pkgActivity/pages/dailyReadScore/index', params: { grade_id: grade, vacation_plan: state.vacation || undefined } })
    }
    return isOver
  }

  async function start(): Promise<void> {
    if (!leaveIfOver()) await practice.start()
  }

  return {
    ...page,

    load({ id = '', group, vacation_plan = '', grade_id = '', day = today() }: Record<string, string>): void {
      grade = grade_id
      // Homework, plans and challenges that the address might name too have no say here. What was read on another day doesn't count today.
      page.load({ id, group: group || 'extra', vacation_plan, day })
    },
    async show(): Promise<void> {
      await page.show()
      // Whatever level the pupil reads at elsewhere, all contestants read at the same.
      state.level = 1
      leaveIfOver()
    },
    async identityChanged(): Promise<void> {
      await page.identityChanged()
      state.level = 1
    },

    start,
    /** Reads everything once more, into a new record. */
    async repeat(): Promise<void> {
      if (await practice.beginAnew()) await start()
    },
  }
}
