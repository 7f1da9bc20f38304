type Id = number | string

export interface Classroom {
  class_id: number
  code: string
  name: string
  teacher_name?: string
  teacher_avatar?: string
}

export interface TeacherClassroom extends Pick<Classroom, 'class_id' | 'code' | 'name'> {
  student_count?: number
  homework_count?: number
  grade_id?: number
  share_image?: string
}

/** One of the account's pupils. */
export interface StudentRecord {
  id: number
  /** Of the pupil as a member of classes. */
  memberid: number
  nickname: string
  classrooms: { id: number, class_id: number, name: string, can_exit?: number }[]
}

export interface StudentList { list: StudentRecord[], apply_records?: JoinApplyRecord[] }

export interface JoinApplyRecord { id: number, status?: string }

/** `is_join_review` is 1 when the teacher has to agree first. */
export interface JoinApplyResult { is_join_review?: number, apply_record?: JoinApplyRecord }

export interface ClassStudentInfo { nickname?: string, user?: { id: number, nickname: string, avatar: string } }

export interface StudentShareInfo {
  /** "approved", "rejected" or not decided yet. */
  status: string
  user?: { avatar: string, nickname: string }
  student?: { name: string }
  classroom?: { class_name: string }
}

export interface HomeworkItem {
  id: number
  title: string
  desc?: string
  notice?: string
  /** Kind of the task, and its name. */
  behavior: string
  behavior_cn: string
  group?: string
  chapter_id?: number
  publish_at: string
  end_at: string
  is_late_submit?: number | boolean
  /** 2 when it has ended. */
  time_status_id?: number
  submit_score?: number
  is_done?: number | boolean
  done_record?: { record_id: number, score: number, rank: number, id: number }
}

export interface HomeworkPage { list: HomeworkItem[], has_more?: number | boolean }

/** The teacher's tasks, and the member id under which they can be tried. */
export interface TeacherHomeworkPage { list: (HomeworkItem & { _id?: string })[], ty_memberid?: number }

export interface HomeworkRecord {
  title: string
  full_text: string[]
  sections: { wordscore: unknown[], audio_url: string, [field: string]: unknown }[]
  audio_url: string
  score: number
  nickname: string
  level?: number
  behavior: string
  behavior_cn: string
  [field: string]: unknown
}

export interface RankAnswer<Row = Record<string, unknown>> {
  list: Row[]
  /** The pupil's own row. */
  oneself_record?: Row
  my_rank?: Row
  chapter_title?: string
  title?: string
  chapter_id?: number
  notice?: string
  behavior?: string
  behavior_cn?: string
  group?: string
}

export interface LevelPlan {
  id: number
  notice?: string
  practice_days: number
  completed_levels: number
  is_done?: number
  publish_at: string
  end_at: string
}

export interface LevelList { list: Record<string, unknown>[], review_book?: unknown, preview_book?: unknown }

/** `has_plan` is 1 when the pupil's class has a level plan. */
export interface LevelPlanCheck { has_plan?: number, class_id?: Id }
