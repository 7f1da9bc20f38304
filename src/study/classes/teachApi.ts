import type { ApiClient, CallPath } from '@/core/api/client'
import { currentUser } from '@/core/session/currentUser'
import { forgetLatestHomework } from './latestHomework'
import type { JoinApplication } from './teachRecords'

/** Classes and their homework. Every call takes one record of parameters and gives the server's data as it came. */
export class TeachApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  queryClassroom = this.call('/api/teach/classroom/query')
  joinClassroomWithReview = this.change('/api/teach/classroom/join/apply')
  getJoinAuditRecord: (params?: object) => Promise<{ detail?: JoinApplication }> = this.call('/api/teach/classroom/join/apply/record/item')
  getClassStudentInfo = this.call('/api/teach/classroom/student/info')
  leaveClassroom = this.change('/api/teach/student/drop/out/classroom')

  /** The account's pupils; with a class code also their applications to that class. */
  getStudents = this.call('/api/teach/students/get')
  renameStudent = this.change('/api/teach/student/rename')
  getStudentShareInfo = this.call('/api/teach/student/share/info')
  handleStudentShare = this.call('/api/teach/student/share/handle')

  getHomeworkPage = this.call('/api/teach/homework/for/student/v2')
  queryHomeworks = this.call('/api/teach/homework/for/student/query')
  getHomeworkSections = this.call('/api/teach/homework/sections')
  getHomeworkRank = this.call('/api/teach/homework/rank')
  /** What its sections hold depends on the kind of task. */
  getHomeworkRecord = this.call('/api/teach/homework/record/item')

  getLevelPlans = this.call('/api/teach/student/level/plan/list')
  getLevelTasks = this.call('/api/teach/student/level/task/list')
  getLevelRank = this.call('/api/teach/level/rank')
  submitLevelTask = this.call('/api/teach/student/level/task/submit')
  checkLevelPlan = this.call('/api/teach/student/level/plan/check')

  /** What a class finds hard: of late, and in one task. */
  getWeeklyReport = this.call('/api/teach/classroom/weekly/report')
  getHomeworkAnalysis = this.call('/api/teach/homework/analyse')

  /** What teachers see of their own classes. */
  getBridgeClassrooms = this.call('/api/teach/classroom/for/teacher')
  getBridgeHomeworkPage = this.call('/api/teach/homework/for/teacher')
  getBridgeHomeworkList = this.call('/api/teach/teacher/homeworks')

  private call<Path extends CallPath>(path: Path) {
    return async (params: object = {}) => (await this.client.request(path, { ...params })).data
  }

  /** Of the children or their classes: the home page then asks anew what it announces, whether or not the answer arrives. */
  private change<Path extends CallPath>(path: Path) {
    const call = this.call(path)
    return async (params?: object) => {
      const userid = currentUser()!.userid
      return call(params).finally(() => forgetLatestHomework(userid))
    }
  }
}
