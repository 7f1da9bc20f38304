/*
 * Binds the report models to the app's real services in one object, so that the models receive
 * their dependencies as an argument.
 */
import { navigate } from '@/core/router/router'
import { analytics, api, storage } from '@/core/services'
import { reportLinkCopier } from '@/core/share/instances'
import { showToast } from '@/platform/dialogs'
import { catalogCache } from '@/study/lessons'
import { workPoints } from '@/study/outbox/earnings'
import type { ReportTools } from './model/context'
import { ReadingApi } from './readingApi'

export const readingApi = new ReadingApi(api)

export const reportTools: ReportTools = {
  api: readingApi,
  points: workPoints,
  catalogs: catalogCache,
  links: reportLinkCopier,
  storage,
  navigate,
  showToast,
  // The arrow function calls `report` on `analytics` itself, which keeps its `this` intact.
  track: (event, data, options) => analytics.report(event, data, options),
}
