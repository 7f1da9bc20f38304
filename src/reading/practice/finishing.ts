import { messageOf } from '@/core/messageOf'
import type { StoredReading } from '@/study/lessons/readingService'
import { earningOf } from '@/study/outbox/earnings'
import type { HandIn, WaitingPage } from '@/study/outbox/outbox'
import { ANSWER_CHALLENGE, HAND_IN_HOMEWORK, HAND_IN_LEVEL_TASK, PLAN_DONE, REVIEW_DAY_DONE } from '@/study/outbox/paths'
import type { PlanErrand } from '@/study/plans/planCompletion'
import { homeworkMember, isHomework, type PracticeContext, showStoring, tell, waitingReader } from './context'

const PASSED = 80

/** What the study plans learn from the record that completes the reading. */
export function planErrand({ options, mode, state, text }: PracticeContext, assessed: number): PlanErrand | undefined {
  const isTooWeak = mode === 'recite' && state.fromPlan === 'final_review' && assessed < PASSED
  const task = isTooWeak ? '' : state.vacation
  if (!task && !options.planTask) return
  return { task, left: options.planTask && [options.planTask, text.article!.id], score: options.plansTakeStoredScore ? 'stored' : assessed }
}

/** Once for each reading, on the day on which it was finished: the record itself may arrive on another one. */
export function countReading({ options, text, reading }: PracticeContext): void {
  if (reading.isCounted) return
  reading.isCounted = true
  options.service.statistic(reading.user!.userid).catch(error => options.report(error, { article_id: text.article!.id }))
}

const isReviewDay = ({ mode, state }: PracticeContext) => mode === 'recite' && state.channel === 'roda'
const reviewDayBody = ({ state, text }: PracticeContext) => ({ book_id: state.bookId, day: state.day, article_id: text.article!.id })

/** The review plan, if it sent the pupil here, hears that a day is done. Nobody waits for its answer. */
export function completeReviewDay(context: PracticeContext, { record_id, score }: StoredReading): void {
  if (!isReviewDay(context)) return
  const { options, text } = context
  options.completeRecitePlan?.({ ...reviewDayBody(context), score: Number(score) || 0, record_id })
    .catch(error => options.report(error, { article_id: text.article!.id }))
}

/** How the analytics tell homework of this kind. */
export const homeworkEvent = ({ texts }: PracticeContext, score: string | number) =>
  ({ study_type: '课文', study_mode: `${texts.word}课文`, study_score: score, source_page: texts.page })

/** What the class learns of a reading beside its record. */
function homeworkBody(context: PracticeContext) {
  const { state, text, reading } = context
  const isWhole = !!text.article!.is_short_article || reading.selected.length === text.paragraphs.length
  return {
    homework_id: state.homeworkId,
    memberid: homeworkMember(context) || null,
    sections: isWhole ? [] : reading.selected,
    level: state.level,
  }
}

const levelTaskBody = ({ state }: PracticeContext) => ({ task_id: Number(state.planId), student_id: Number(state.studentId) || 0, error_items: [] })

const isLevelTask = ({ state }: PracticeContext) => state.from === 'summer_plan_homework' && !!state.planId
const isCampTask = ({ state }: PracticeContext) => state.from === 'summer_plan_default' && !!state.planId

const challengeBody = ({ state }: PracticeContext) => ({ sharer_record_id: state.targetRecordId, record_type: state.pkRecordType })

/** What a finished text earns. Its report asks for it; for a pupil who doesn't get that far, the outbox does. */
function earnings({ options, texts, profile, state, reading }: PracticeContext, recordId?: number): HandIn[] {
  const task = options.profile ? profile.pointsTask : texts.pointsTasks[state.entrance]
  return task ? [earningOf(task, reading.user!, recordId)] : []
}

/** The text is finished, and the pupil leaves without its report. Homework earns its points only when it is handed in. */
export function earnWithoutReport(context: PracticeContext): void {
  const { options, state, reading: { completedId } } = context
  if (completedId && !state.cutOff.length && !isHomework(context)) earnings(context, completedId).forEach(earning => options.leave(earning))
}

/** What is done with the record by itself when the pupil has left before it could be stored; see `handIn` for the others. */
export function handInsLeft(context: PracticeContext): HandIn[] {
  const { state } = context
  const handIns: HandIn[] = isHomework(context)
    ? [{ path: HAND_IN_HOMEWORK, body: homeworkBody(context), fromRecord: { record_id: 'record_id', score: 'score', duration: 'duration' }, handIns: earnings(context) }]
    : earnings(context)
  if (isCampTask(context)) handIns.push({ path: PLAN_DONE, body: { plan_id: Number(state.planId) }, fromRecord: { record_id: 'record_id', score: 'score' } })
  if (isLevelTask(context)) handIns.push({ path: HAND_IN_LEVEL_TASK, body: levelTaskBody(context), fromRecord: { record_id: 'record_id' } })
  if (isReviewDay(context)) handIns.push({ path: REVIEW_DAY_DONE, body: reviewDayBody(context), fromRecord: { record_id: 'record_id', score: 'score' } })
  if (state.pk) handIns.push({ path: ANSWER_CHALLENGE, body: challengeBody(context), fromRecord: { challenger_record_id: 'record_id' } })
  return handIns
}

async function handInHomework(context: PracticeContext, page: WaitingPage): Promise<void> {
  const { options, state, reading } = context
  if (!isHomework(context) || reading.handedIn.homework) return
  await options.submitHomework({ ...homeworkBody(context), record_id: state.recordId, score: state.score, duration: state.reportDuration }, page, earnings(context, state.recordId))
  reading.handedIn.homework = true
  options.track('homework_cn_score', homeworkEvent(context, state.score))
}

async function completeSummerCampTask(context: PracticeContext): Promise<void> {
  const { options, state } = context
  if (!isCampTask(context)) return
  await options.service.summer({ plan_id: Number(state.planId), record_id: state.recordId, score: state.score })
    .catch(error => options.report(error, { plan_id: state.planId }))
}

async function handInLevelTask(context: PracticeContext, page: WaitingPage): Promise<void> {
  const { options, state, reading } = context
  if (!isLevelTask(context) || reading.handedIn.levelTask) return
  await options.submitLevelTask({ ...levelTaskBody(context), record_id: state.recordId }, page)
  reading.handedIn.levelTask = true
}

async function answerChallenge(context: PracticeContext, page: WaitingPage): Promise<void> {
  const { options, state, reading: { handedIn } } = context
  if (!state.pk) return
  handedIn.pkId ??= (await options.service.pk({ challenger_record_id: state.recordId, ...challengeBody(context) }, page))?.pk_id
}

/** Gives the record to homework, plans and rivals who wait for it, each time only once. False when the pupil left meanwhile. */
async function handIn(context: PracticeContext, isWanted: () => boolean): Promise<boolean> {
  const { state, reading } = context
  const page = waitingReader(context, (resume) => {
    if (!isWanted()) return
    state.phase = 'unsaved'
    reading.resume = resume
  })
  showStoring(context)
  try {
    for (const step of [handInHomework, completeSummerCampTask, handInLevelTask, answerChallenge]) {
      await step(context, page)
      if (!isWanted()) return false
    }
    return true
  }
  finally {
    if (reading === context.reading) state.phase = 'done'
  }
}

interface Marker { userId: string, recordId: string }

let marker: Marker | null = null

/** Tells the report that it follows right upon the reading, so that only this once it saves the weak characters. */
export const freshAssessmentMarker = {
  /** Returns what takes this very marker away again. */
  leave(userId: unknown, recordId: unknown): () => void {
    const mine = marker = { userId: String(userId), recordId: String(recordId) }
    return () => {
      if (marker === mine) marker = null
    }
  },
  /** True, once, for the report of that record. */
  take(userId: unknown, recordId: unknown): boolean {
    const matches = marker?.userId === String(userId) && marker.recordId === String(recordId)
    if (matches) marker = null
    return matches
  },
}

/** Hands the record in where it belongs and opens its report. True once that is open. */
export async function createReport(context: PracticeContext): Promise<boolean> {
  const { options, state, session, reading } = context
  if (!session.visible || reading.isReporting || state.phase !== 'done' || !state.recordId) return false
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
    return await (state.pk ? openDuel(context) : openScores(context, user.userid))
  }
  catch (error) {
    if (session.validOperation(token)) tell(context, messageOf(error, '请求失败，请重试'))
    return false
  }
  finally {
    reading.isReporting = false
  }
}

async function openDuel({ state, reading: { handedIn }, device }: PracticeContext): Promise<boolean> {
  if (!handedIn.pkId) throw new Error('对决报告生成失败，请重试')
  const { status } = await device.navigate('redirectTo', {
    url: '/pkgLiteracy/pages/challengeReport/index',
    params: { pkId: handedIn.pkId, isParent: state.parent ? 1 : 0 },
  })
  return status === 'success'
}

async function openScores(context: PracticeContext, userid: number | string): Promise<boolean> {
  const { options, mode, texts, profile, state, reading, device } = context
  // Words that were never reached are no mistakes.
  const isFresh = !!reading.completedId && !state.cutOff.length && mode === 'read' && !options.profile && !state.homeworkId
  const clearMarker = isFresh ? freshAssessmentMarker.leave(userid, state.recordId) : undefined
  const { reportFrom = texts.reportFrom } = profile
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
  return true
}
