/*
 * Sets up reading aloud for two programmes that share one practice and differ in route, report
 * page and sharing. useUnitReading picks the programme's entry, hands the page a factory for its
 * ReadingPractice, and returns the page with its own load and a way to the ranking.
 */
import { navigate } from '@/core/router/router'
import type { PracticeProfile } from '@/reading/practice/options'
import { ReadingPractice } from '@/reading/practice/practice'
import { usePracticePage } from '@/reading/practice/usePracticePage'
import { readService } from '@/study/lessons'
import { buildReadRecord } from '@/study/lessons/readRecord'
import { STORE_READING } from '@/study/outbox/paths'

/**
 * Both programmes use this one group in the profile, the record and the ranking, so a change here
 * has to suit all three.
 */
const GROUP = 'sync_unit'

type Programme = 'sync' | 'reference'

const programmes: Record<Programme, { route: string, profile: PracticeProfile }> = {
  sync: {
    route: '/pkgSyncRead/pages/reading/index',
    profile: {
      fullText: true,
      reportPath: '/pkgSyncRead/pages/score/index',
      sharePath: '/pkgSyncRead/pages/reading/index',
      shareTitle: '单元同步阅读帮孩子吃透课文，语文成绩稳稳往上爬！（无需下载）',
    },
  },
  reference: {
    route: '/pkgReferenceBook/pages/qvlrRead/index',
    profile: { font: 3, reportPath: '/pkgReferenceBook/pages/qvlrScore/index', sharePath: '/pages/index/index' },
  },
}

/** The page on which a text beside the textbook's unit, or one of the audio book, is read aloud. */
export function useUnitReading(programme: Programme) {
  const { route, profile } = programmes[programme]
  const page = usePracticePage({
    mode: 'read',
    route,
    noticeDuration: 4000,
    // The shared values are spread after the programme's profile and would override entries of the
    // same name there. Only 'sync' names a plan task.
    create: options => new ReadingPractice({
      ...options,
      service: readService,
      profile: { ...profile, group: GROUP, averageScore: true, reportFrom: 'reading', pointsTask: 'yw_sync_read' },
      planTask: programme === 'sync' ? 'sync-read' : undefined,
      storePath: STORE_READING,
      // The overrides come after the built record, so its memberid is blanked and its group
      // replaced.
      recordParams: context => ({ ...buildReadRecord(context), memberid: undefined, group: GROUP }),
    }),
  })
  const { practice } = page

  return {
    ...page,
    // Homework, plans and challenges that the address might name too have no say here.
    load: ({ id = '' }: Record<string, string>) => page.load({ id }),
    // Article and level are read at the moment of the call, so the ranking fits what is open then.
    openRank: () => navigate('navigateTo', {
      url: '/pkgReading/pages/rank/index',
      params: { id: practice.article?.id, article_id: practice.article?.id, group: GROUP, chapter_name: practice.article?.title, levelIndex: practice.state.level, from: 'sync_reading' },
    }),
  }
}
