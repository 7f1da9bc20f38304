import { computed } from 'vue'
import { type PageModel, usePage } from '@/core/page/usePage'

interface ReportPageModel extends PageModel { state: { score: number | null } }

/** Ties a report to its page, and says what stands there while there is no report to be seen. */
export function useReportView<Model extends ReportPageModel>(create: () => Model) {
  const model = usePage(create)
  const view = computed(() => {
    if (model.state.score !== null) return 'ready'
    return model.failure ? 'error' : 'loading'
  })
  return { model, view }
}
