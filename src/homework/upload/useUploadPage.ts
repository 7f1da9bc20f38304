import { computed } from 'vue'
import { useLatch } from '@/core/ui/useLatch'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { usePracticeExitGuard } from '@/study/leaving/practiceExitGuard'
import type { createHomeworkUploadModel } from './homeworkUpload'

/** What a page for uploads says while the pupil has to wait, and the question for whoever leaves it before the chosen photos are on it. */
export function useUploadPage({ state, transfers, doing }: Pick<ReturnType<typeof createHomeworkUploadModel>, 'state' | 'transfers' | 'doing'>) {
  useLoadingWatch(() => ({
    active: state.visible,
    busy: state.shrinking || (state.saving && !state.held && !transfers.total.value),
    title: state.shrinking ? '照片处理中...' : '提交中...',
  }))
  usePracticeExitGuard({ enabled: () => state.shrinking, active: () => state.visible })
  return {
    // Until the app has started, what the pupil left here can't be shown, nor a button answer.
    hasBegun: useLatch(() => state.visible),
    /** Nothing can be added or taken away. What lies over the page anyway, such as a picker, doesn't change its looks. */
    isLocked: computed(() => ['sending', 'handing in', 'done'].includes(doing.value)),
  }
}
