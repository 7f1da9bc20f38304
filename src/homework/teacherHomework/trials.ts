import { judgedIn } from '@/study/classes/homeworkKinds'
import type { TeacherHomework } from '@/study/classes/teachRecords'
import { type HomeworkRoute, homeworkTaskPage, isFromTextbook } from '../tasks/taskKinds'
import { formatHomeworkTime } from '../tasks/serverTime'

export interface TeacherHomeworkGroup {
  key: string
  notice: string
  jobs: { key: string, source: TeacherHomework, endAt: string }[]
}

/** Puts what was published together under its common title, in the order in which it first comes. */
export function groupTeacherHomework(records: readonly TeacherHomework[]): TeacherHomeworkGroup[] {
  const groups = new Map<string, TeacherHomeworkGroup>()
  records.forEach((source, index) => {
    const { notice = '', publish_at, end_at } = source
    const key = publish_at ? `${notice} ${publish_at.slice(0, 10)}` : notice
    const group = groups.get(key) ?? { key, notice, jobs: [] }
    group.jobs.push({ key: String(source._id || source.id || index), source, endAt: formatHomeworkTime(end_at).replace('（', '（周') })
    groups.set(key, group)
  })
  return [...groups.values()]
}

/** Opens a task's practice page for the teacher who set it. */
export function teacherTrialRoute({ _id, id, behavior, chapter_id, group }: TeacherHomework, trialMember: string): HomeworkRoute | null {
  const url = homeworkTaskPage(behavior)
  if (!url) return null
  // The pages for photos and files know no trials.
  const member = judgedIn(behavior) === 'upload' ? { memberid: trialMember } : { ty_memberid: trialMember }
  const text = isFromTextbook(behavior) && { id: chapter_id || '', group: group === 'extra' ? 'extra' : 'textbook' }
  return { url, params: { homework_id: _id || id || '', ...member, from_teacher: '1', ...text } }
}
