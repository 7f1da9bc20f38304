import { computed } from 'vue'
import { useLatch } from '@/core/ui/useLatch'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { usePracticeExitGuard } from '@/study/leaving/practiceExitGuard'
import type { createHomeworkUploadModel } from './homeworkUpload'

type Model = Pick<ReturnType<typeof createHomeworkUploadModel>, 'state' | 'transfers' | 'doing'>

/**
 * What a page for uploads says while the pupil has to wait, and the question for whoever leaves it before the chosen photos are on it,
 * or while a recording runs that nobody wants to make once more.
 */
export function useUploadPage({ state, transfers, doing }: Model, isRecordingLong = () => false) {
  useLoadingWatch(() => ({
    active: state.visible,
    busy: state.shrinking || (state.saving && !state.held && !transfers.total.value),
    title: state.shrinking ? '照片处理中...' : '提交中...',
  }))
  usePracticeExitGuard({ enabled: () => state.shrinking || isRecordingLong(), active: () => state.visible, endsWhenCovered: isRecordingLong })
  return {
    // Until the app has started, what the pupil left here can't be shown, nor a button answer.
    hasBegun: useLatch(() => state.visible),
    /** Nothing can be added or taken away. What lies over the page anyway, such as a picker, doesn't change its looks. */
    isLocked: computed(() => ['sending', 'handing in', 'done'].includes(doing.value)),
  }
}
