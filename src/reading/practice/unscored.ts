import type { UserRecord } from '@/core/session/user'
import { buildAssessmentSections } from '@/study/lessons/sections'
import type { UnscoredRecording } from '@/study/speech/engine'
import type { newReading, PracticeContext } from './context'

/** Where a recording without a score belongs in its reading. */
export interface UnscoredSection extends Pick<ReturnType<typeof newReading>, 'selected' | 'retry' | 'audioPath' | 'previous'> {
  index: number
  time: number
  level: number
  recordId: number
  cutOff?: readonly number[]
}

/** The same text may be read for a class, a plan or a rival, too, who would miss a recording that is scored elsewhere. */
function placeOf({ options, state }: PracticeContext, { userid }: UserRecord): string {
  const { group, id, homeworkId, memberId, trialMemberId, vacation, planId, studentId, targetRecordId, fromPlan, bookId, day } = state
  return [userid + options.route, group, id, homeworkId, memberId, trialMemberId, vacation, planId, studentId, targetRecordId, fromPlan, bookId, day, ''].join('/')
}

/** Writes the current recording down, in case the page is gone before there is a score. */
export function keepUnscored(context: PracticeContext): void {
  const { state: { index, time, level, recordId, cutOff }, reading: { user, runner, selected, retry, audioPath, previous }, kept } = context
  if (user && runner?.unscored) kept.keep(placeOf(context, user), runner.unscored, { index, time, level, recordId, cutOff: [...cutOff], selected, retry, audioPath, previous })
}

/** The recording that an earlier visit left, if it still belongs to the text, and the pupil hasn't begun anew meanwhile. */
export async function findUnscored(context: PracticeContext, user: UserRecord): Promise<{ recording: UnscoredRecording, details: UnscoredSection } | undefined> {
  const { text, state, session, kept } = context
  const showing = session.capture()
  const found = await kept.takeUp(placeOf(context, user))
  if (!found || !session.valid(showing) || state.phase !== 'ready') return
  const { recording, details } = found
  const sections = buildAssessmentSections(text.article!, text.paragraphs, details.selected)
  if (sections[details.index]?.refText === recording.params.refText) return found
  kept.drop()
}
