import { computed } from 'vue'
import { type PageModel, usePage } from '@/core/page/usePage'
import { isRecordId } from './model/kinds'

interface ReportPageModel extends PageModel { state: { score: number | null, scoreId: string } }

/** Ties a report to its page, and says what stands there while there is no report to be seen. */
export function useReportView<Model extends ReportPageModel>(create: () => Model) {
  const model = usePage(create)
  const view = computed(() => {
    if (model.state.score !== null) return 'ready'
    if (!isRecordId(model.state.scoreId)) return 'empty'
    return model.failure ? 'error' : 'loading'
  })
  return { model, view }
}
