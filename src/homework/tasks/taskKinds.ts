import { homeworkPictures } from '@/core/config/settings'
import type { QueryValues } from '@/core/router/url'
import { type HomeworkTaskKind, isHomeworkKind } from '@/study/classes/homeworkKinds'

type Id = number | string

export interface HomeworkRoute { url: string, params: QueryValues }

/** Done work, as its reports ask for it. */
interface DoneWork {
  recordId?: Id
  /** Of the hand-in, where the practice has a record of its own. */
  homeworkRecordId?: Id
  taskId?: Id
  memberid?: Id
  chapterId?: Id
  level?: number
}

type Report = (work: DoneWork) => HomeworkRoute

interface TaskKind {
  /** Where it is done. */
  page: string
  icon: string
  /** Lists call others as the server says. */
  name?: string
  /** Who gave the text that is read or recited. */
  text?: 'textbook' | 'teacher'
  /** What the pupil opens once it is done. */
  report: Report | null
  /** What classmates open from the rank. */
  shared: Report | null
}

const homework = (page: string) => `/pkgHomework/pages/${page}/index`
const reading = (page: string) => `/pkgReading/pages/${page}/index`
const game = (page: string) => `/pkgGame/pages/${page}/index`

const score = ({ recordId, taskId, memberid }: DoneWork) => ({ scoreid: recordId, homework_id: taskId, memberid })
const textReport = (page: string): Report => work => ({ url: reading(page), params: { ...score(work), entrance: 'homework' } })
const teachersReport = (page: string): Report => ({ recordId }) => ({ url: homework(page), params: { record_id: recordId } })
const sharedRecital: Report = ({ recordId }) => ({ url: reading('reciteScoreShare'), params: { scoreid: recordId } })

function arcade(page: string, reportPage: string, icon: string): TaskKind {
  const report: Report = ({ recordId }) => ({ url: game(reportPage), params: { id: recordId, from: 'homework' } })
  return { page: game(page), icon, report, shared: report }
}

const kinds: Readonly<Record<HomeworkTaskKind, TaskKind>> = {
  'read': {
    page: reading('newRead'),
    icon: 'logo_read',
    name: '课文朗读',
    text: 'textbook',
    report: textReport('score'),
    shared: ({ recordId, chapterId, level }) => ({ url: reading('scoreShare'), params: { scoreid: recordId, chapter_id: chapterId, level: level || 1 } }),
  },
  'recite': {
    page: reading('recite'),
    icon: 'logo_recite',
    name: '课文背诵',
    text: 'textbook',
    report: textReport('reciteScore'),
    shared: sharedRecital,
  },
  'custom-read': {
    page: homework('customRead'),
    icon: 'logo_read',
    text: 'teacher',
    report: teachersReport('customHomeworkScore'),
    shared: teachersReport('customHomeworkScore'),
  },
  'custom-recite': {
    page: homework('customRecite'),
    icon: 'logo_recite',
    name: '课文背诵',
    text: 'teacher',
    report: teachersReport('customReciteScore'),
    shared: null,
  },
  'new-word-read': {
    page: homework('wordWinterRead'),
    icon: 'logo_word_read',
    report: work => ({ url: homework('wordWinterReadScore'), params: score(work) }),
    shared: work => ({ url: homework('wordWinterReadScore'), params: { ...score(work), share: 'share' } }),
  },
  'new-word-xxl': {
    page: '/pkgLiteracy/pages/wordXxl/index',
    icon: 'logo_game',
    report: ({ recordId, homeworkRecordId }) => ({ url: homework('wordXxlHomeworkScore'), params: { record_id: recordId, hw_record_id: homeworkRecordId || 0 } }),
    shared: ({ recordId }) => ({ url: homework('wordXxlHomeworkScore'), params: { record_id: recordId, from: 'share' } }),
  },
  'yw-game-balloon': arcade('balloonBattle', 'balloonReport', 'yw-game-balloon'),
  'yw-game-mole': arcade('whackMole', 'whackMoleReport', 'yw-game-mole'),
  'yw-game-ninja': arcade('wordNinja', 'ninjaReport', 'yw-game-ninja'),
  'yw-word-paper': {
    page: homework('dictationPaper'),
    icon: 'logo_write',
    report: null,
    shared: null,
  },
  'yw-custom': {
    page: homework('customizeDetail'),
    icon: 'logo_custom',
    name: '自定义练习',
    report: null,
    shared: null,
  },
}

const known = (kind: string): TaskKind | undefined => isHomeworkKind(kind) ? kinds[kind] : undefined

/** Kinds of teachers' texts that this version doesn't know are done like the first one. */
const practised = (kind: string): TaskKind | undefined => known(kind) ?? (kind.includes('custom') ? kinds['custom-read'] : undefined)

export const homeworkTaskIcon = (kind: string): string => `${homeworkPictures}/${known(kind)?.icon ?? kind}.png`
export const homeworkTaskPage = (kind: string): string => known(kind)?.page ?? ''

/** Then its practice page has to know the lesson. */
export const isFromTextbook = (kind: string): boolean => known(kind)?.text === 'textbook'

/** What the pupil reads as the name of a task. */
export const homeworkTaskName = (kind: string, label: string, title: string): string => known(kind)?.name ?? (label || title)

/** The report of a done task, if there is one. */
export function homeworkScoreRoute({ behavior, id, recordId, homeworkRecordId }: PracticeTask, memberid: Id): HomeworkRoute | null {
  return recordId ? practised(behavior)?.report?.({ taskId: id, recordId, homeworkRecordId, memberid }) ?? null : null
}

/** How classmates see the work behind a place in the rank, if they may. */
export function sharedReportRoute(kind: string, work: DoneWork): HomeworkRoute | null {
  if (isHomeworkKind(kind)) return kinds[kind].shared?.(work) ?? null
  return kind.includes('custom') || kind.startsWith('yw-game-') ? null : sharedRecital(work)
}

export interface PracticeTask {
  id: Id
  behavior: string
  group: string
  chapterId: Id
  submitScore: number
  /** Past its deadline, and too late to hand in. */
  isEnded: boolean
  isDone: boolean
  recordId: Id
  homeworkRecordId: Id
}

/** What a tap on a task opens. Nothing for done work without a report, "expired" for what can't be handed in any more. */
export function homeworkPracticeRoute(task: PracticeTask, memberid: Id): HomeworkRoute | 'expired' | null {
  const { id, behavior, isDone, isEnded, submitScore } = task
  const kind = practised(behavior)
  const isTeachersText = kind?.text === 'teacher'
  const hasReport = isDone && !!task.recordId
  const work = { homework_id: id, memberid }

  if (behavior === 'yw-custom' && isDone) return null
  // The report on a teacher's text opens after the deadline, too.
  if (isEnded && !(isTeachersText && hasReport)) return 'expired'
  if (hasReport) return homeworkScoreRoute(task, memberid)
  if (!kind) return null
  if (behavior === 'yw-custom') return { url: kind.page, params: work }
  if (isTeachersText) return { url: kind.page, params: { ...work, submit_score: submitScore } }
  const group = task.group === 'extra' ? 'extra' : 'textbook'
  return { url: kind.page, params: { id: task.chapterId, group, ...work, submit_score: submitScore, entrance: 'homework' } }
}
