import { usePage } from '@/core/page/usePage'
import { usePageShare } from '@/core/share/usePageShare'
import { teachApi } from '@/study/classes'
import { createClassReportModel } from './classReport'
import type { ReportKind } from './reportView'

/** Ties a class's report to its page, which offers it for sharing, too. */
export function useClassReportPage(kind: ReportKind) {
  const query = kind === 'weekly' ? teachApi.getWeeklyReport : teachApi.getHomeworkAnalysis
  const page = usePage(() => createClassReportModel(kind, query))
  usePageShare(page.share)
  return page
}
