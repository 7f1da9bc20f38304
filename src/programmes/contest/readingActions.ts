import nextIcon from '@/artwork/icons/arrow-right.svg?raw'
import checkIcon from '@/artwork/icons/check.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import replayIcon from '@/artwork/icons/replay.svg?raw'
import type { heldResult, PracticeActions } from '@/reading/practice/view/actions'
import type { useContestReading } from './contestReading'

type ContestReading = Pick<ReturnType<typeof useContestReading>, 'practice' | 'ui' | 'submit' | 'repeat'>

export function chooseActions({ practice, ui, submit, repeat }: ContestReading): PracticeActions {
  const { state, readStatus, article, isLast } = practice
  if (readStatus === 'read') return { main: { text: '开始朗读', icon: microphoneIcon, run: () => practice.start() } }
  if (readStatus === 'reading') {
    return { main: { text: article?.is_short_article ? '读完了' : '本段读完了', icon: checkIcon, run: () => practice.finish(), isWaiting: state.phase === 'assessing' } }
  }
  if (!isLast) return { main: { text: '朗读下一段', icon: nextIcon, run: () => practice.next() } }
  return {
    main: { text: '提交报告', icon: checkIcon, run: submit, isWaiting: ui.busy },
    side: { text: '重新朗读', icon: replayIcon, run: repeat },
  }
}

/** The entry waits for the network. */
export const heldEntry = ({ ui }: Pick<ContestReading, 'ui'>): ReturnType<typeof heldResult> => ui.retry ? {
  note: { title: '挑战成绩还没有交上' },
  actions: { main: { text: '再交一次', icon: replayIcon, run: ui.retry } },
} : undefined
