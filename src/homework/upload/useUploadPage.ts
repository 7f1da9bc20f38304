import { useLatch } from '@/core/ui/useLatch'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { useScreenOn } from '@/core/ui/useScreenOn'
import { usePracticeExitGuard } from '@/study/leaving/practiceExitGuard'
import type { createHomeworkUploadModel } from './homeworkUpload'

type Model = Pick<ReturnType<typeof createHomeworkUploadModel>, 'state' | 'transfers' | 'needsScreen'>

/**
 * What a page for uploads says while the pupil has to wait, and the question for whoever leaves it before the chosen photos are on it,
 * or while a recording runs that nobody wants to make once more.
 */
export function useUploadPage({ state, transfers, needsScreen }: Model, isRecordingLong = () => false) {
  useLoadingWatch(() => ({
    active: state.visible,
    busy: state.shrinking || (state.saving && !state.held && !transfers.value.total),
    title: state.shrinking ? '照片处理中...' : '提交中...',
  }))
  useScreenOn(() => state.visible && needsScreen.value)
  usePracticeExitGuard({ enabled: () => state.shrinking || isRecordingLong(), active: () => state.visible, endsWhenCovered: isRecordingLong })
  // Until the app has started, what the pupil left here can't be shown, nor a button answer.
  return useLatch(() => state.visible)
}
