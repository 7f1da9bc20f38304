/*
 * Builds the options by which a report on such a text is shown, shared and answered with a
 * challenge. The two flags choose between the programmes and between the pupil's own page and the
 * shared one, and the callbacks work on the report they are given.
 */
import { readBookHistory } from '@/core/books/history'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import type { ReadReport } from '@/reading/report/records'
import type { ExtraReportOptions } from '../report/extraReport'

/** How the reports on texts beside the textbook, and on those of the audio book, differ from others. */
export function unitReportOptions(isSync: boolean, isShared: boolean): ExtraReportOptions<ReadReport> {
  const [own, shared] = isSync
    ? ['pkgSyncRead/pages/score/index', 'pkgSyncRead/pages/scoreShare/index'] as const
    : ['pkgReferenceBook/pages/qvlrScore/index', 'pkgReferenceBook/pages/qvlrScoreShare/index'] as const
  return {
    shared: isShared,
    taskSlug: 'yw_sync_read',
    isShowGoods: isSync,
    encouragementFrom: 'reading',
    likeFrom: 'textbook_read',
    sourcePage: isShared ? shared : own,
    // Always leads to the shared page, even from the pupil's own report. Without a report the
    // score reads 0.
    share(report, scoreid) {
      const score = report?.SuggestedScore ?? 0
      return {
        title: isSync
          ? `单元同步阅读帮孩子吃透课文，我读了 ${score} 分，欢迎挑战我！（无需下载）`
          : `我朗读了${report?.chapter_name ?? ''}，得分${score}欢迎挑战我！（不用下载）`,
        path: `/${shared}`,
        params: { scoreid },
      }
    },
    challenge(report) {
      // Who has no textbook yet begins on the home page.
      if (!readBookHistory()) return navigate('switchTab', { url: '/pages/index/index' })
      // Stored before navigating, so it is in place when the reading page opens. A missing level,
      // or 0, becomes 1, and missing sections an empty list.
      storage.setRaw('level_and_sections', { level: report.level_info?.level || 1, read_sections: report.read_sections ?? [] })
      return navigate('navigateTo', { url: '/pkgSyncRead/pages/reading/index', params: { id: report.chapter_id } })
    },
  }
}
