/*
 * Loads one class report and provides its texts and the link for passing it on. load stores the
 * id, show asks with it, and view follows from state.data, with fallbacks while there is none.
 * Apart from forget, only an answer with content changes the data, so a failed reading leaves the
 * former report in place.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { homeworkPictures } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { PageShareSpec } from '@/core/share/builder'
import { type ClassReportData, isRecital, isUpload, type ReportKind, toReportView } from './reportView'

const hasContent = (answer: unknown): boolean => !!answer && typeof answer === 'object' && !Array.isArray(answer) && Object.keys(answer).length > 0

/** What a class finds hard, for families who were sent the link. */
export function createClassReportModel(kind: ReportKind, query: (body: Record<string, string>) => Promise<ClassReportData | null>) {
  const session = new PageSession()
  // One name serves the page's own link, the request and the shared link, so a shared report can
  // be loaded again.
  const idField = kind === 'weekly' ? 'id' : 'homework_id'
  const state = shallowReactive({
    id: '',
    loading: false,
    data: null as ClassReportData | null,
    failure: '',
  })
  const view = computed(() => toReportView(kind, state.data))

  const refresh = () => loadPage(state, session, async (isWanted) => {
    if (!state.id) throw new DeadEnd('缺少报告参数，请重新打开分享链接')
    const data = await query({ [idField]: state.id })
    // Asked before the content is checked, so a late empty answer doesn't raise a failure for a
    // showing that has ended.
    if (!isWanted()) return
    if (!hasContent(data)) throw new Error('暂无报告数据，请稍后重试')
    state.data = data
  }, '加载失败，请重试')

  return withSession(session, {
    state,
    view,

    load(values: Record<string, string>): void {
      state.id = String(values[idField] ?? '')
    },
    show: refresh,
    forget(): void {
      // The id stays, so the next show can read the same report.
      Object.assign(state, { data: null, failure: '' })
    },

    share(): PageShareSpec {
      const params = { [idField]: state.id }
      if (kind === 'weekly') return { title: `${view.value.className}班级练习报告`, path: '/pkgHomework/pages/weeklyReport/index', params }
      const data = state.data ?? {}
      const path = '/pkgHomework/pages/homeworkAnalysis/index'
      if (isUpload(data)) return { title: `请同学们查看${view.value.title}班级练习的完成情况`, path, params }
      const isRecited = isRecital(data)
      // The wording and the picture hang on the same flag and so match; whatever is not recited,
      // games included, is shared as reading.
      return {
        title: `请同学们查看${view.value.title}班级练习的易${isRecited ? '背错背漏' : '读错读漏'}生字`,
        path,
        params,
        imageUrl: `${homeworkPictures}/share-analysis-${isRecited ? 'recite' : 'read'}.png`,
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
