import type { ApiClient } from '@/core/api/client'
import type {
  Classroom, ClassStudentInfo, HomeworkAnalysis, HomeworkItem, HomeworkPage, HomeworkRecord, HomeworkSections, JoinApplyRecord, JoinApplyResult, LevelList, LevelPlan,
  LevelPlanCheck, RankAnswer, StudentList, StudentShareInfo, TeacherClassroom, TeacherHomeworkPage, WeeklyReport,
} from './teachRecords'

/** Classes and their homework. Every call takes one record of parameters and gives the server's data as it came. */
export class TeachApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  queryClassroom = this.call<Classroom | null>('classroom/query')
  joinClassroom = this.call('classroom/join/v2')
  joinClassroomWithReview = this.call<JoinApplyResult>('classroom/join/apply')
  getJoinAuditRecord = this.call<{ detail?: JoinApplyRecord & { created_at?: string, class_id?: number, nickname?: string } }>('classroom/join/apply/record/item')
  getClassStudentInfo = this.call<ClassStudentInfo>('classroom/student/info')
  leaveClassroom = this.call('student/drop/out/classroom')

  /** The account's pupils; with a class code also their applications to that class. */
  getStudents = this.call<StudentList>('students/get')
  renameStudent = this.call('student/rename')
  applyStudentShare = this.call('student/share/apply')
  getStudentShareInfo = this.call<StudentShareInfo>('student/share/info')
  handleStudentShare = this.call('student/share/handle')

  getHomeworkPage = this.call<HomeworkPage>('homework/for/student/v2')
  queryHomeworks = this.call<{ list: HomeworkItem[] }>('homework/for/student/query')
  getHomeworkSections = this.call<HomeworkSections | null>('homework/sections')
  getHomeworkRank = this.call<RankAnswer>('homework/rank')
  getHomeworkRecord = this.call<HomeworkRecord>('homework/record/item')

  getLevelPlans = this.call<{ list: LevelPlan[] }>('student/level/plan/list')
  getLevelTasks = this.call<LevelList>('student/level/task/list')
  getLevelRank = this.call<RankAnswer>('level/rank')
  submitLevelTask = this.call('student/level/task/submit')
  checkLevelPlan = this.call<LevelPlanCheck>('student/level/plan/check')

  /** What a class finds hard: of late, and in one task. */
  getWeeklyReport = this.call<WeeklyReport>('classroom/weekly/report')
  getHomeworkAnalysis = this.call<HomeworkAnalysis>('homework/analyse')

  /** What teachers see of their own classes. */
  getBridgeClassrooms = this.call<{ list: TeacherClassroom[] }>('classroom/for/teacher')
  getBridgeHomeworkPage = this.call<TeacherHomeworkPage>('homework/for/teacher')
  getBridgeHomeworkList = this.call<TeacherHomeworkPage>('teacher/homeworks')

  private call<Data = unknown>(path: string) {
    return async (params: object = {}): Promise<Data> => (await this.client.request<Data>(`/api/teach/${path}`, { ...params })).data
  }
}
