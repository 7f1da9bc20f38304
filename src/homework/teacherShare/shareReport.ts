/*
 * Turns a teacher's classes and the page's address into coarse labels that go with the events of a
 * share. `teacherShareTiers` describes the classes and `shareOrigin` the way to the page; the
 * share model joins both into one set of fields. With no classes at all, each of the tiers is 未知.
 */
import type { TeacherClassroom } from '@/study/classes/teachRecords'

/** Hears how teachers share homework. Answers whether it took the event. */
export type HomeworkShareReporter = (event: string, fields: Record<string, string>) => boolean

const UNKNOWN = '未知'
/**
 * Blank text is excluded first, because `Number` would make 0 of it. 3 and '3' pass; null, '1.5'
 * and -1 don't.
 */
const isWhole = (value: unknown) => (typeof value === 'number' || (typeof value === 'string' && !!value.trim())) && Number.isInteger(Number(value)) && Number(value) >= 0

/**
 * From three on the last name holds: a count of 5 becomes 3 and takes index 2.
 */
const classCount = (count: number, names: [one: string, two: string, more: string]) => count ? names[Math.min(count, 3) - 1]! : UNKNOWN

function experience(classes: readonly TeacherClassroom[]): string {
  const counts = classes.map(({ homework_count }) => homework_count).filter(isWhole).map(Number)
  // Without counts this is -Infinity, which the first check lets pass on to 未知.
  const most = Math.max(...counts)
  // Asked before the check for gaps, as one class with 4 settles it: 4 and a missing count are
  // 成熟期, 1 and a missing count are 未知.
  if (most >= 4) return '成熟期_4次及以上'
  if (!classes.length || counts.length < classes.length) return UNKNOWN
  return most > 1 ? '试用期_2至3次' : '首单_第1次发'
}

function gradeTier(grade?: number): string {
  if (grade === undefined || grade === null) return UNKNOWN
  // The first bound that isn't exceeded wins, so the order must rise: grade 3 skips 0 and 2 and
  // takes 4. Beyond 9 nothing matches and 其它 is used.
  const tiers: [last: number, name: string][] = [[0, '其它'], [2, '小学1-2年级'], [4, '小学3-4年级'], [6, '小学5-6年级'], [9, '初中7-9年级']]
  return tiers.find(([last]) => grade <= last)?.[1] ?? '其它'
}

/** What is told of a teacher: no names, only orders of magnitude. */
export const teacherShareTiers = (classes: readonly TeacherClassroom[], all: readonly TeacherClassroom[]) => ({
  class_count_tier: classCount(classes.length, ['1个班', '2个班', '3个及以上的班']),
  publish_exp_tier: experience(classes),
  teacher_class_scale: classCount(all.length, ['单班老师', '2班老师', '3班及以上多班老师']),
  grade_tier: gradeTier(classes[0]?.grade_id),
})

const entrySource = (from = '') => from === 'twk' ? 'Tutorwick跳转' : from.trim() ? UNKNOWN : '端内自建'

/**
 * Looked up by the trimmed text of the address; a missing or blank one counts as 0, and a key that
 * isn't here becomes 未知.
 */
const taskTypes: Record<string, string> = { 0: '日常练习', 1: '暑假练习', 2: '寒假练习' }

/** What the page's address tells of a share. */
export const shareOrigin = ({ from, vacation }: Record<string, string>) =>
  ({ entry_source: entrySource(from), task_type: taskTypes[vacation?.trim() || 0] ?? UNKNOWN })
