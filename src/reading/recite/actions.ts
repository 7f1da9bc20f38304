/*
 * Picks the buttons under a recitation from the reading status, the place in the text and the
 * homework. The stages before and during reciting return first, so everything below them deals
 * with a section already recited.
 */
import nextIcon from '@/artwork/icons/arrow-right.svg?raw'
import checkIcon from '@/artwork/icons/check.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import type { ReadingPractice } from '../practice/practice'
import { beginAnew, handIn, type PracticeActions, repeatPart } from '../practice/view/actions'

export function chooseActions(practice: ReadingPractice, reciteAgain: () => unknown): PracticeActions {
  const { state, readStatus, sections, isLast } = practice
  if (readStatus === 'read') return { main: { text: '开始背诵', icon: microphoneIcon, run: () => practice.start() } }
  if (readStatus === 'reading') return { main: { text: '背完了', icon: checkIcon, run: () => practice.finish(), isWaiting: state.phase === 'assessing' } }

  // Homework opened without a member or trial member is not handed in; it ends in a report like a
  // pupil's own practice.
  const isClassHomework = !!state.homeworkId && !!(state.memberId || state.trialMemberId)
  const side = !isClassHomework && sections.length > 1 ? repeatPart(practice) : undefined
  if (!isLast) return { main: { text: '背诵下一段', icon: nextIcon, run: () => practice.next() }, side }
  if (!isClassHomework) return { main: { text: '生成背诵报告', icon: checkIcon, run: () => practice.createReport() }, side }
  // Takes over the button of beginAnew but runs reciteAgain in its place.
  return handIn(practice, { ...beginAnew(practice), run: reciteAgain })
}
