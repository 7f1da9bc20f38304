import { newKey } from '@/core/api/payOnce'
import type { UserRecord } from '@/core/session/user'
import { placeOfReadings } from '@/study/drafts/draft'
import { assessmentDurationMs } from '@/study/lessons/limits'
import { buildReadRecord } from '@/study/lessons/readRecord'
import { planCompletion } from '@/study/outbox'
import { earningOf } from '@/study/outbox/earnings'
import { ANSWER_CHALLENGE, COUNT_STUDY, HAND_IN_HOMEWORK, HAND_IN_LEVEL_TASK, NOTE_MISTAKES, PLAN_DONE, REVIEW_DAY_DONE } from '@/study/outbox/paths'
import type { PlanErrand } from '@/study/plans/planCompletion'
import { CLASS_SUMMER_PLAN, SUMMER_CAMP } from '@/study/plans/summerPlan'
import type { FollowUp, Paper, Part, Recipient } from '@/study/readings/paper'
import { summaryFields } from '@/study/readings/summary'
import { homeworkMember, isHomework, memberOf, type PracticeContext } from './context'

/** The mistake book's mark for what was misread. */
const READ_ALOUD = 1

/** What a recital for the review before the exams must reach. */
const PASSED = 80

/** Under which the device keeps the reading of this page. The same text may be read for a class, a plan or a rival, too: each is a reading of its own. */
export function placeOf({ options, state }: PracticeContext, { userid }: UserRecord): string {
  const { group, id, homeworkId, memberId, trialMemberId, vacation, planId, studentId, targetRecordId, fromPlan, bookId, day } = state
  return placeOfReadings(userid) + [options.route.replace(/^\//, ''), group, id, homeworkId, memberId, trialMemberId, vacation, planId, studentId, targetRecordId, fromPlan, bookId, day, ''].join('/')
}

/** What the page knows when a reading begins. */
export const beginPaper = (context: PracticeContext, { userid }: UserRecord): Paper => ({
  userid,
  title: context.text.article!.title,
  selected: [...context.state.selected],
  level: context.state.level,
  texts: context.text.sections.map(({ refText }) => refText),
  parts: [],
  passMark: isHomework(context) ? context.state.submitScore : 0,
  answers: {},
})

/** What the page knows of a part that is about to be recorded, and what is to become of it. The pupil may have left before there is a score. */
export function describePart(context: PracticeContext, user: UserRecord, index: number, isRepeated = false): Part {
  const { options, mode, texts, profile, state, text } = context
  const section = text.sections[index]!
  const isLast = index === text.sections.length - 1
  const folder = mode === 'recite' ? `recite/yw/${state.group}` : `read/soe/${profile.audioGroup ?? 'extra'}`
  const record = {
    article: text.article!,
    user,
    group: state.group,
    retry: isRepeated ? 1 : 0,
    index,
    sections: text.sections,
    selected: [...state.selected],
    paragraphCount: text.paragraphs.length,
    level: state.level,
    memberId: memberOf(state),
  } as const
  return {
    key: newKey(),
    articleId: text.article!.id,
    index,
    refText: section.refText,
    mode: section.zy_mode || 'chapter',
    level: state.level,
    limitMs: profile.durationMs ?? assessmentDurationMs(text.article!),
    objections: { silent: texts.silent, incomplete: texts.incomplete, soundless: `未获取到录音，请重新${texts.word}`, unstored: `${texts.word}评分失败，请重试~` },
    isMean: profile.averageScore,
    store: options.storePath ? { path: options.storePath, body: (options.recordParams ?? buildReadRecord)(record) as Record<string, unknown>, errand: isLast ? planErrand(context) : undefined } : undefined,
    words: section.refMap,
    audioPath: `${folder}/${user.userid}/${text.article!.id}/${Date.now()}.mp3`,
    copiesSound: profile.copiesSound,
    listeners: isLast ? listeners(context) : [],
    followUps: isLast ? followUps(context, user) : [],
    recipients: isLast ? recipients(context, user) : [],
    at: Date.now(),
    seconds: 0,
  }
}

/** What the study plans learn from the record that completes the reading. */
function planErrand({ options, mode, state, text }: PracticeContext): PlanErrand | undefined {
  const task = state.vacation
  const opened = options.planTask ? planCompletion.opened(options.planTask, text.article!.id) : []
  if (!task && !opened.length) return
  return {
    task,
    opened,
    ...options.plansTakeStoredScore && { score: 'stored' },
    ...mode === 'recite' && state.fromPlan === 'final_review' && { mark: PASSED },
  }
}

/** The review plan, if it sent the pupil here, hears that a day is done. */
function listeners({ mode, state, text }: PracticeContext): FollowUp[] {
  if (mode !== 'recite' || state.channel !== 'roda') return []
  return [{ path: REVIEW_DAY_DONE, body: { book_id: state.bookId, day: state.day, article_id: text.article!.id }, fromRecord: { record_id: 'record_id', score: 'score' } }]
}

/** What a finished text earns. Its report asks for it, too, and hears the same. */
function earnings({ options, texts, profile, state }: PracticeContext, user: UserRecord): FollowUp[] {
  const task = options.profile ? profile.pointsTask : texts.pointsTasks[state.entrance]
  return task ? [{ ...earningOf(task, user), fromRecord: { record_id: 'record_id' } }] : []
}

function followUps(context: PracticeContext, user: UserRecord): FollowUp[] {
  const { mode, state, options } = context
  const calls: FollowUp[] = []
  // The day's report shows the number above the records themselves.
  if (options.storePath) calls.push({ path: COUNT_STUDY, body: { userid: user.userid, [`${mode}_count`]: 1 }, fromRecord: {} })
  // In a duel it may be a parent who reads.
  if (mode === 'read' && !options.profile && !isHomework(context) && !state.pk) calls.push({ path: NOTE_MISTAKES, body: { error_type: READ_ALOUD }, fromRecord: { record_id: 'record_id' }, needsWhole: true })
  // Homework earns its points only when it is handed in.
  if (!isHomework(context)) calls.push(...earnings(context, user))
  const plan_id = Number(state.planId)
  if (state.from === SUMMER_CAMP && plan_id) calls.push({ path: PLAN_DONE, body: { plan_id }, fromRecord: { record_id: 'record_id', score: 'score' } })
  if (state.from === CLASS_SUMMER_PLAN && plan_id) {
    const body = { task_id: plan_id, student_id: Number(state.studentId) || 0, error_items: [] }
    calls.push({ path: HAND_IN_LEVEL_TASK, body, fromRecord: { record_id: 'record_id' }, isForSomebody: true })
  }
  return calls
}

function recipients(context: PracticeContext, user: UserRecord): Recipient[] {
  const { options, profile, state, text } = context
  const found = profile.recipients?.(text.article!, state.day) ?? []
  if (isHomework(context)) {
    found.push({
      path: HAND_IN_HOMEWORK,
      body: { homework_id: state.homeworkId, memberid: homeworkMember(context) || null, ...options.storePath && paragraphsRead(context) },
      fromRecord: options.storePath ? { record_id: 'record_id', score: 'score', duration: 'duration' } : summaryFields,
      handIns: earnings(context, user),
    })
  }
  if (state.pk) {
    found.push({
      path: ANSWER_CHALLENGE,
      body: { sharer_record_id: state.targetRecordId, record_type: state.pkRecordType },
      fromRecord: { challenger_record_id: 'record_id' },
      // Nobody else ever hears who has won.
      needsTap: true,
    })
  }
  return found
}

function paragraphsRead({ state, text }: PracticeContext) {
  const isWhole = !!text.article!.is_short_article || state.selected.length === text.paragraphs.length
  return { sections: isWhole ? [] : [...state.selected], level: state.level }
}
