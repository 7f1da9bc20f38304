import { useLatch } from '@/core/ui/useLatch'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { usePracticeExitGuard } from '@/study/leaving/practiceExitGuard'
import type { createHomeworkUploadModel } from './homeworkUpload'

/** What a page for uploads says while the pupil has to wait, and the question for whoever leaves it before the chosen photos are on it. */
export function useUploadPage({ state, transfers }: Pick<ReturnType<typeof createHomeworkUploadModel>, 'state' | 'transfers'>) {
  useLoadingWatch(() => ({
    active: state.visible,
    busy: state.shrinking || (state.saving && !state.held && !transfers.total.value),
    title: state.shrinking ? '照片处理中...' : '提交中...',
  }))
  usePracticeExitGuard({ enabled: () => state.shrinking, active: () => state.visible })
  // Until the app has started, what the pupil left here can't be shown, nor a button answer.
  return { hasBegun: useLatch(() => state.visible) }
}
