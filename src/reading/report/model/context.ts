import type { PageSession } from '@/core/page/pageSession'
import type { PointsService } from '@/core/points/service'
import type { navigate } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import type { reportLinkCopier } from '@/core/share/instances'
import type { StorageService } from '@/core/storage/service'
import type { showToast } from '@/platform/dialogs'
import type { CatalogCache } from '@/study/lessons/catalogCache'
import type { ReadingApi } from '../readingApi'
import type { ReportKind } from '../records'
import type { ReportState } from './state'

/** What a report needs from the app around it. */
export interface ReportTools {
  api: Pick<ReadingApi, 'readReport' | 'reciteReport' | 'like'>
  points: Pick<PointsService, 'completeTask'>
  catalogs: Pick<CatalogCache, 'article' | 'get'>
  links: Pick<typeof reportLinkCopier, 'copyStudentReportLink'>
  storage: Pick<StorageService, 'getRaw' | 'setRaw'>
  navigate: typeof navigate
  showToast: typeof showToast
  track(event: string, data: Record<string, unknown>, options?: { sourcePage?: 'current', reportCurrentPage?: boolean, reportSourcePage?: boolean }): unknown
}

/** What a report page brings along. */
export interface ReportPage {
  user(): UserRecord | null
  /** Silences everything that the page plays. */
  stopAudio(): void
  /** A partner pays for the viewer. */
  isPartner(): boolean
}

export interface ReportContext {
  kind: ReportKind
  state: ReportState
  session: PageSession
  page: ReportPage
  tools: ReportTools
}

/** The report that the page is to show, for this pupil. */
export const identityOf = ({ page, state }: { page: Pick<ReportPage, 'user'>, state: { scoreId: string, homeworkId: string } }): string =>
  [page.user()?.userid ?? '', state.scoreId, state.homeworkId].join(':')
