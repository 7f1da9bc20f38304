import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { type PracticeMode, practiceModes } from './modes'
import type { PracticeState } from './state'

type Shown = Pick<PracticeState, 'visible' | 'phase' | 'loading'>

function overlayText({ phase, loading }: Shown, mode: PracticeMode): string {
  if (phase === 'preparing') return '准备中...'
  if (phase === 'assessing') return `正在评测${practiceModes[mode].word}结果`
  return loading ? '加载中' : ''
}

/** Covers the page with what the practice is busy with. Returns what ends it. */
export const useAssessmentOverlay = (state: Shown, mode: PracticeMode): () => void => useLoadingWatch(() => {
  const title = overlayText(state, mode)
  return { active: state.visible, busy: !!title, title }
})
