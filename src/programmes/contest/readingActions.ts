/*
 * Turns the state of a contest reading into the buttons for its next step, from the first
 * recording to the report.
 */
import nextIcon from '@/artwork/icons/arrow-right.svg?raw'
import checkIcon from '@/artwork/icons/check.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import replayIcon from '@/artwork/icons/replay.svg?raw'
import { finishPart, type PracticeActions } from '@/reading/practice/view/actions'
import type { useContestReading } from './contestReading'

type ContestReading = Pick<ReturnType<typeof useContestReading>, 'practice' | 'start' | 'repeat'>

/**
 * A text of one part is at its last part before it has been read, so the status has to be asked
 * before `isLast`. `start` and `repeat` come from the page and not from the practice, because they
 * also check whether the contest's day is over.
 */
export function chooseActions({ practice, start, repeat }: ContestReading): PracticeActions {
  const { readStatus, isLast } = practice
  if (readStatus === 'read') return { main: { text: '开始朗读', icon: microphoneIcon, run: start } }
  if (readStatus === 'reading') return { main: finishPart(practice) }
  if (!isLast) return { main: { text: '朗读下一段', icon: nextIcon, run: () => practice.next() } }
  return {
    main: { text: '提交报告', icon: checkIcon, run: () => practice.createReport() },
    side: { text: '重新朗读', icon: replayIcon, run: repeat },
  }
}
