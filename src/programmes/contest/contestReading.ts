import { formatDate } from '@/core/page/calendar'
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
  // Only the pupil decides which reading counts.
  recipients: ({ id }) => [{ path: ENTER_CONTEST, body: { id }, fromRecord: { score: 'score', seconds: 'duration', record_id: 'record_id' }, needsTap: true }],
  reportPath: '/pkgActivity/pages/dailyReadingResult/index',
  reportFrom: false,
  sharePath: '/pkgActivity/pages/dailyReadScoreShare/index',
}

/** The page on which a pupil reads the whole text of a contest. */
export function useContestReading() {
  const page = usePracticePage({
    mode: 'read',
    route: '/pkgActivity/pages/dailyReading/index',
    noticeDuration: 4000,
    create: options => new ReadingPractice({
      ...options,
      service: readService,
      storePath: STORE_READING,
      profile,
      plansTakeStoredScore: true,
      recordParams: context => ({ ...buildReadRecord(context), memberid: undefined }),
    }),
  })
  const { practice } = page

  return {
    ...page,

    load({ id = '', group, vacation_plan = '' }: Record<string, string>): void {
      // Homework, plans and challenges that the address might name too have no say here. What was read on another day doesn't count today.
      page.load({ id, group: group || 'extra', vacation_plan, day: formatDate(new Date()) })
    },
    async show(): Promise<void> {
      await page.show()
      // Whatever level the pupil reads at elsewhere, all contestants read at the same.
      practice.state.level = 1
    },
    async identityChanged(): Promise<void> {
      await page.identityChanged()
      practice.state.level = 1
    },

    /** Reads everything once more, into a new record. */
    async repeat(): Promise<void> {
      if (await practice.beginAnew()) await practice.start()
    },
  }
}
