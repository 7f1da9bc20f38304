import { computed, shallowRef } from 'vue'
import { beginAgain, type PageModel, usePage } from '@/core/page/usePage'
import { isRecordId } from './model/kinds'

interface ReportPageModel extends PageModel { state: { score: number | null, scoreId: string } }

/** Ties a report to its page, and says what stands there while there is no report to be seen. */
export function useReportView<Model extends ReportPageModel>(create: () => Model) {
  const hasFailed = shallowRef(false)
  const fail = () => { hasFailed.value = true }
  const model = usePage(() => Object.assign(create(), { fail }))

  return {
    model,
    view: computed(() => {
      if (model.state.score !== null) return 'ready'
      if (!isRecordId(model.state.scoreId)) return 'empty'
      return hasFailed.value ? 'error' : 'loading'
    }),
    retry(): Promise<void> {
      hasFailed.value = false
      return beginAgain(model)
    },
  }
}
