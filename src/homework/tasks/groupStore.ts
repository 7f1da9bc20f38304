import type { StorageService } from '@/core/storage/service'

type Id = number | string

/** The tasks that a pupil opened in the list, on their way to the page that shows them. */
export interface HomeworkGroupHandoff {
  homeworkIds: Id[]
  classroomId: Id
  classId: Id
  studentMemberId: Id
  studentId: Id
  notice: string
  group_status: string
  format_end_at: string
  /** Whose tasks they are, where the account has several children. */
  nickname?: string
}

const KEY = 'homework_group'
const LIFETIME = 300_000

// Earlier versions wrote these names, and still read them.
const stored = { homeworkIds: 'homework_ids', classroomId: 'classroom_id', classId: 'class_id', studentMemberId: 'student_memberid', studentId: 'student_id' }

export class HomeworkGroupStore {
  constructor(private storage: Pick<StorageService, 'getCache' | 'setMark'>) {}

  save(group: HomeworkGroupHandoff): void {
    const record = Object.fromEntries(Object.entries(group).map(([name, value]) => [(stored as Record<string, string>)[name] ?? name, value]))
    this.storage.setMark(KEY, record, LIFETIME)
  }

  load(): HomeworkGroupHandoff | null {
    const record = this.storage.getCache<Record<string, unknown>>(KEY)
    if (!record) return null
    const ids = Object.fromEntries(Object.entries(stored).map(([name, old]) => [name, record[name] ?? record[old]]))
    return { ...record, ...ids } as unknown as HomeworkGroupHandoff
  }
}
