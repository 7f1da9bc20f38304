/*
 * Passes a record on to whoever sent the pupil: a class's homework, a summer plan or a level task.
 * `handIn` runs the three steps in turn, and a step returns at once when its errand isn't the one
 * in the state. Homework and level task note their success in `reading.handedIn`, so a later call
 * skips them.
 */
import { isHomework, memberOf, type PracticeContext } from './context'

/** How the analytics tell homework of this kind. */
export const homeworkEvent = ({ texts }: PracticeContext, score: string | number) =>
  ({ study_type: '课文', study_mode: `${texts.word}课文`, study_score: score, source_page: texts.page })

async function handInHomework(context: PracticeContext): Promise<void> {
  const { options, mode, state, text, reading } = context
  if (!isHomework(context) || reading.handedIn.homework) return
  // An empty `sections` stands for the whole text: 3 of 3 paragraphs send [], while 2 of 3 send
  // those two.
  const isWhole = !!text.article!.is_short_article || reading.selected.length === text.paragraphs.length
  await options.submitHomework({
    homework_id: state.homeworkId,
    record_id: state.recordId,
    score: state.score,
    memberid: (mode === 'read' ? memberOf(state) : state.memberId || state.trialMemberId) || null,
    sections: isWhole ? [] : reading.selected,
    level: state.level,
    duration: state.reportDuration,
  })
  // Set after the call has resolved, so a rejected hand-in can be tried again.
  reading.handedIn.homework = true
  options.track('homework_cn_score', homeworkEvent(context, state.score))
}

async function completeSummerCampTask({ options, state }: PracticeContext): Promise<void> {
  if (state.from !== 'summer_plan_default' || !state.planId) return
  // A failure is reported and swallowed here, whereas the other two steps let theirs reject
  // `handIn`.
  await options.service.summer({ plan_id: Number(state.planId), record_id: state.recordId, score: state.score })
    .catch(error => options.report(error, { plan_id: state.planId }))
}

async function handInLevelTask({ options, state, reading }: PracticeContext): Promise<void> {
  if (state.from !== 'summer_plan_homework' || !state.planId || reading.handedIn.levelTask) return
  await options.submitLevelTask({ task_id: Number(state.planId), student_id: Number(state.studentId) || 0, record_id: state.recordId, error_items: [] })
  reading.handedIn.levelTask = true
}

/** Gives the record to homework and plans that wait for it, each time only once. False when the pupil left meanwhile. */
export async function handIn(context: PracticeContext, isWanted: () => boolean): Promise<boolean> {
  for (const step of [handInHomework, completeSummerCampTask, handInLevelTask]) {
    await step(context)
    if (!isWanted()) return false
  }
  return true
}
