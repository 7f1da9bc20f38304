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
  classrooms: StudentClassroom[]
}

/** `id` is that of the pupil's place in the class. */
export interface StudentClassroom { id: number, class_id: number, name: string, can_exit?: number }

/** The applications are those to the class that was asked for. Without one they are there only if no child is in a class. */
export interface StudentList { list: StudentRecord[], apply_records?: JoinApplyRecord[] }

export interface JoinApplyRecord { id: number, class_id?: number, status?: string }

/** A family's application to a class whose teacher looks first. */
export interface JoinApplication extends JoinApplyRecord { created_at?: string, /** Of the class. */ code?: string, nickname?: string }

/** 1 where the teacher looks first. */
export interface JoinAnswer { is_join_review?: number, apply_record?: JoinApplyRecord }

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

export interface TeacherHomework extends HomeworkItem { _id?: string, class_name?: string, time_status?: string }

/** The teacher's tasks, and the member id under which they can be tried. */
export interface TeacherHomeworkPage { list: TeacherHomework[], ty_memberid?: number }

/** What a task holds: paragraphs or words to practise, or what a teacher added to a free task. */
export interface HomeworkSections {
  sections?: (number | { id: number, value?: string } | { type: string, files: { name: string, url: string }[] })[] | string
  config?: { recite_mode?: number }
  /** Words that stand in a group of their own. */
  group_id?: number
  title?: string
  desc?: string
  full_text?: string[]
  end_at?: string
  submit_format?: number
}

/** A pupil in a rank of the class. Who has no result yet has no rank. */
export interface RankRow {
  userid: number
  memberid: number
  nickname: string
  avatar: string
  avatar_frame_img: string
  honor_title_img: string
  user_flower: number
  point_num: number
  /** 1: classmates don't see the report. */
  is_privacy: number
  rank?: number
  record_id?: number
  score?: number
  level?: number
  /** Seconds. */
  duration?: number
  /** The practised words, right and wrong ones. */
  sections?: unknown[]
  error_words_count?: number
  completed_levels?: number
}

export interface RankAnswer<Row = RankRow> {
  list: Row[]
  /** The pupil's own row. */
  oneself_record?: Row | null
  my_rank?: Row | null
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
  /** 2 when it has ended. */
  time_status_id?: number
}

export interface LevelTask {
  id: number
  /** 2 on a level's first task: the level belongs to the new term. */
  type: number
  action: string
  action_cn: string
  title: string
  desc: string
  /** Ids of words. */
  sections: number[]
  entity_id?: number
  book_id: number
  is_done: number
}

export interface LevelBook { book_id: Id, book_name: string, version_name: string, book_image: string }

export interface LevelList {
  list: { level_no: number, is_done: number, list: LevelTask[] }[]
  /** 1 when the pupil has done enough for today. */
  is_daily_limit_reached?: number
  review_book?: LevelBook
  preview_book?: LevelBook
}

/** Words by the share of pupils who missed them, such as "80%". */
export type MissedWords = Record<string, (string | { word?: string })[]>

export interface WeeklyReport { class_name: string, week_start: string, week_end: string, word_analyses: MissedWords }

export interface HomeworkAnalysis extends HomeworkItem {
  classroom_name: string
  time_status: string
  analyse: { submit_count: number, avg_score: number, avg_error_words_count: number, error_count: number, errors: MissedWords }
}

/** `has_plan` is 1 when the pupil's class has a level plan. */
export interface LevelPlanCheck { has_plan?: number, class_id?: Id }
