import { navigate } from '@/core/router/router'
import { analytics, api, storage } from '@/core/services'
import { reportLinkCopier } from '@/core/share/instances'
import { showToast } from '@/platform/dialogs'
import { catalogCache } from '@/study/lessons'
import { outbox } from '@/study/outbox'
import { workPoints } from '@/study/outbox/earnings'
import type { ReportTools } from './model/context'
import { ReadingApi } from './readingApi'

/** The mistake book's mark for what was misread. */
const READ_ALOUD = 1

export const readingApi = new ReadingApi(api)

export const reportTools: ReportTools = {
  api: readingApi,
  points: workPoints,
  catalogs: catalogCache,
  keepMistakes: ids => outbox.leave('/api/product/yw/word/mistake/store', { word_ids: ids.join(','), error_type: READ_ALOUD }),
  links: reportLinkCopier,
  storage,
  navigate,
  showToast,
  track: (event, data, options) => analytics.report(event, data, options),
}
