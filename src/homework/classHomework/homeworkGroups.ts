/*
 * Turns class records into what a list of homework shows: a row for each child in each class, a
 * group for each notice and day, and a card for each summer plan. groupHomeworkByNotice makes jobs
 * of the items and lets summarize derive counts, status and times from them. Further pages are
 * added by passing the former map as existing, which is itself left unchanged.
 */
import type { HomeworkItem, LevelPlan, StudentRecord } from '@/study/classes/teachRecords'
import { formatHomeworkTime, parseHomeworkDate } from '../tasks/serverTime'

type Id = number | string

export type HomeworkStatus = '未完成' | '已完成' | '已截止'

/** One of the account's children in one of its classes. */
export interface StudentClassRow {
  /**
   * Empty, like classroomId and className, in the row of a child without a class.
   */
  classId: Id
  classroomId: Id
  studentId: Id
  memberId: Id
  nickname: string
  className: string
  canExit?: number | boolean
}

/** Siblings may sit in the same class, and a child in several. */
export const isSameRow = (one?: StudentClassRow, other?: StudentClassRow) => one?.classroomId === other?.classroomId && one?.studentId === other?.studentId

/** `keepEmpty` gives children without a class a row, too. */
export function flattenStudentClassrooms(students: readonly StudentRecord[] = [], keepEmpty = false): StudentClassRow[] {
  return students.flatMap<StudentClassRow>(({ id, memberid, nickname, classrooms = [] }) => {
    const child = { studentId: id, memberId: memberid, nickname }
    if (!classrooms.length && keepEmpty) return [{ ...child, classId: '', classroomId: '', className: '' }]
    return classrooms.map(room => ({ ...child, classId: room.class_id, classroomId: room.id, className: room.name, canExit: room.can_exit }))
  })
}

export interface HomeworkJob {
  id: Id
  notice: string
  publishAt: string
  endAt: string
  isEnded: boolean
  canSubmitLate: boolean
  isDone: boolean
}

/**
 * A missing time_status_id becomes NaN and so counts as not ended.
 */
const hasEnded = ({ time_status_id }: Pick<HomeworkItem, 'time_status_id'>) => Number(time_status_id) === 2

const toHomeworkJob = (item: HomeworkItem): HomeworkJob => ({
  id: item.id,
  notice: item.notice ?? '',
  publishAt: item.publish_at ?? '',
  endAt: item.end_at ?? '',
  isEnded: hasEnded(item),
  canSubmitLate: Number(item.is_late_submit) === 1,
  isDone: !!item.is_done,
})

/** What a teacher published together. */
export interface HomeworkGroup {
  notice: string
  jobs: HomeworkJob[]
  completedJobs: number
  uncompletedJobs: number
  status: HomeworkStatus
  formattedPublishAt: string
  formattedEndAt: string
}

/**
 * NaN stands for a text without a readable time, and fails the comparison with 0 in summarize.
 */
const timeOf = (text: string) => parseHomeworkDate(text)?.getTime() ?? Number.NaN

function summarize(notice: string, jobs: HomeworkJob[]): HomeworkGroup {
  const open = jobs.filter(job => !job.isDone)
  // This is also true when nothing is open, so the status below must ask for open.length first. A
  // single open task that is still running or may come late makes it false.
  const isOver = open.every(job => job.isEnded && !job.canSubmitLate)
  // Unreadable times are dropped before sorting, as NaN would spoil the order. The rest ascends,
  // so at(-1) is the latest publishing time and [0] the earliest deadline: of "2026-07-03 20:00"
  // and "" the first remains.
  const byTime = (texts: string[]) => texts.filter(text => timeOf(text) > 0).sort((one, other) => timeOf(one) - timeOf(other))
  return {
    notice,
    jobs,
    completedJobs: jobs.length - open.length,
    uncompletedJobs: open.length,
    status: open.length ? (isOver ? '已截止' : '未完成') : '已完成',
    formattedPublishAt: formatHomeworkTime(byTime(jobs.map(job => job.publishAt)).at(-1)),
    formattedEndAt: formatHomeworkTime(byTime(jobs.map(job => job.endAt))[0]),
  }
}

export const dayOf = ({ publish_at = '' }: HomeworkItem): string => publish_at.slice(0, 10)

/** Puts tasks with the same notice and day together, in the order in which they first came. */
export function groupHomeworkByNotice(items: readonly HomeworkItem[], existing: ReadonlyMap<string, HomeworkGroup> = new Map()): Map<string, HomeworkGroup> {
  const jobs = new Map([...existing].map(([key, group]) => [key, [...group.jobs]]))
  for (const item of items) {
    const key = (item.notice ?? '') + dayOf(item)
    // Tasks are not compared by id, so one that is handed in twice is counted twice.
    jobs.set(key, [...jobs.get(key) ?? [], toHomeworkJob(item)])
  }
  // Jobs are only added above, so an equal count means that the group got nothing new, and its
  // former object is reused. Otherwise it is summarized again; group[0] exists because a new key
  // is set together with its first job.
  return new Map([...jobs].map(([key, group]) => [key, existing.get(key)?.jobs.length === group.length ? existing.get(key)! : summarize(group[0]!.notice, group)]))
}

/** A summer plan of the class, with how far the child has come. */
export interface LevelPlanCard extends LevelPlan {
  uncompletedLevels: number
  status: HomeworkStatus
  formattedPublishAt: string
  formattedEndAt: string
}

export function toLevelPlanCard(plan: LevelPlan): LevelPlanCard {
  // 5 days with 2 completed levels leave 3; more levels than days give 0 instead of a negative
  // number. Without practice_days nothing is open, and the plan counts as done.
  const uncompletedLevels = Math.max(0, (plan.practice_days || 0) - (plan.completed_levels || 0))
  const isDone = Number(plan.is_done) === 1 || !uncompletedLevels
  return {
    ...plan,
    uncompletedLevels,
    status: isDone ? '已完成' : hasEnded(plan) ? '已截止' : '未完成',
    formattedPublishAt: formatHomeworkTime(plan.publish_at),
    formattedEndAt: formatHomeworkTime(plan.end_at),
  }
}
