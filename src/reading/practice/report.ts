/*
 * Turns a finished reading into an open report page. The record is handed in first, then a
 * challenge goes to the duel report and other readings to the scores. Both paths share the hand-in
 * state kept in the reading, and the result is true only when the navigation succeeded.
 */
import { messageOf } from '@/core/messageOf'
import { isHomework, type PracticeContext, tell } from './context'
import { freshAssessmentMarker } from './freshAssessment'
import { handIn } from './handingIn'

/** Hands the record in where it belongs and opens its report. True once that is open. */
export async function createReport(context: PracticeContext): Promise<boolean> {
  const { options, state, text, session, reading } = context
  if (!session.visible || reading.isReporting || state.phase !== 'done' || !state.recordId) return false
  if (reading.isSaving && text.sections.length > 1) return false
  // With a mark of 80, a score of 79 opens the score dialog and hands nothing in; 80 goes on.
  if (isHomework(context) && state.score < state.submitScore) {
    state.modal = 'score'
    return false
  }
  const user = options.user()
  if (!user) return false

  const token = session.captureOperation()
  const isWanted = () => session.visible && session.validOperation(token)
  reading.isReporting = true
  try {
    if (!await handIn(context, isWanted)) return false
    // Without this await, the finally block would clear isReporting before the page had opened,
    // and the catch would miss a rejection.
    return await (state.pk ? openDuel(context, isWanted) : openScores(context, user.userid))
  }
  catch (error) {
    if (session.validOperation(token)) tell(context, messageOf(error, '请求失败，请重试'))
    return false
  }
  finally {
    reading.isReporting = false
  }
}

async function openDuel({ options, state, reading, device }: PracticeContext, isWanted: () => boolean): Promise<boolean> {
  const { handedIn } = reading
  // A further try after a failed navigation reuses this id. Saving another section empties
  // handedIn, so the changed record gets a new duel.
  handedIn.pkId ??= (await options.service.pk({
    challenger_record_id: state.recordId,
    sharer_record_id: state.targetRecordId,
    record_type: state.pkRecordType,
  }))?.pk_id
  if (!isWanted()) return false
  if (!handedIn.pkId) throw new Error('对决报告生成失败，请重试')
  const { status } = await device.navigate('redirectTo', {
    url: '/pkgLiteracy/pages/challengeReport/index',
    params: { pkId: handedIn.pkId, isParent: state.parent ? 1 : 0 },
  })
  return status === 'success'
}

async function openScores(context: PracticeContext, userid: number | string): Promise<boolean> {
  const { options, mode, texts, profile, state, reading, device } = context
  const isFresh = !!reading.completedId && mode === 'read' && !options.profile && !state.homeworkId
  // Left before navigating, and taken back below if the report doesn't open.
  const clearMarker = isFresh ? freshAssessmentMarker.leave(userid, state.recordId) : undefined
  const { reportFrom = texts.reportFrom } = profile
  // Homework replaces the practice page; other readings keep it underneath, so the pupil can come
  // back.
  const { status } = await device.navigate(state.homeworkId ? 'redirectTo' : 'navigateTo', {
    url: profile.reportPath ?? texts.reportPath,
    params: {
      assessment_done: reading.completedId ? 1 : null,
      scoreid: state.recordId,
      ...(mode === 'recite' ? { channel: state.channel || null, from_plan: state.fromPlan || null } : { level: state.level }),
      from: reportFrom || null,
      ...profile.reportParams?.(),
      entrance: state.entrance || null,
      homework_id: state.homeworkId || null,
      memberid: state.memberId || null,
    },
  })
  if (status !== 'success') {
    clearMarker?.()
    return false
  }
  // Not awaited: a failure here is reported, but the report counts as open.
  options.service.statistic(userid).catch(error => options.report(error, { scoreid: state.recordId }))
  return true
}
