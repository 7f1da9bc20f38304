import { onScopeDispose } from 'vue'
import { currentUser } from '@/core/session/currentUser'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { useClips } from '@/study/audio/clipPlayer'
import { microphonePermission } from '@/study/permission'
import { createSpeechEngine } from '@/study/speech'
import { persistRecording } from '@/study/speech/persistRecording'
import type { WordItem } from '../words/wordItem'
import { SingleWordAssessment } from './singleWordAssessment'

interface View {
  /** Whether the view is shown. */
  active(): boolean
  word(): WordItem | null | undefined
}

/** Plays the clips of a view's word and checks how the pupil reads it. For use while the view is being set up. */
export function useWordCheck({ active, word }: View): SingleWordAssessment {
  const clips = useClips(active)
  const check = new SingleWordAssessment({
    active,
    word,
    user: currentUser,
    permission: () => microphonePermission.ensure(),
    engine: createSpeechEngine,
    persist: persistRecording,
    play: clips.play,
    stopAudio: clips.stop,
  })
  useLoadingWatch(() => ({ active: active(), busy: check.state.phase === 'preparing', title: '准备中...' }))
  onScopeDispose(() => check.dispose())
  return check
}
