/*
 * Answers the calls with which a signed-in teacher sees classes and homework. Each of them starts
 * from ownClasses, so a user who teaches no class gets empty lists instead of a refusal. The
 * homework calls narrow those classes to a list of ids, and published turns the ids into one page
 * of tasks.
 */
import type { TeacherClassroom, TeacherHomework, TeacherHomeworkPage } from '../../src/study/classes/teachRecords.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import { amount, onePage } from '../params.ts'
import { classes, classWith, pupilsIn } from './classes.ts'
import { taskCard } from './homework.ts'
import { trialMember } from './records.ts'
import { homeworks } from './tasks.ts'

const ownClasses = ({ user }: Pick<Call, 'user'>) => classes.filter(({ teacher }) => teacher.userid === user.userid)

function classList(call: Call): { list: TeacherClassroom[] } {
  const published = homeworks()
  return {
    list: ownClasses(call).map((known): TeacherClassroom => {
      // Tasks of this class that share notice and publishAt count as one homework: three tasks
      // under one notice give homework_count 1.
      const notices = new Set(published.filter(({ classId }) => classId === known.id).map(({ notice, publishAt }) => `${notice}${publishAt}`))
      return { class_id: known.id, name: known.name, code: known.code, student_count: pupilsIn(call.world, known).length, homework_count: notices.size, grade_id: known.grade }
    }),
  }
}

/**
 * The ids must come from ownClasses, since nothing here checks again whose they are; the lookup of
 * class_name also relies on each id being a known class.
 */
function published(call: Call, classIds: number[]): Whole<TeacherHomeworkPage> {
  const { page, rows } = call.params
  // Newest first. The filter has made a new array, so sorting in place leaves the list from
  // homeworks() as it was.
  const own = homeworks().filter(({ classId }) => classIds.includes(classId)).sort((a, b) => b.publishAt - a.publishAt)
  return {
    list: onePage(own, page, amount(rows, 100) || 10).map((task): TeacherHomework => ({ ...taskCard(task), class_name: classWith({ id: task.classId })!.name })),
    ty_memberid: trialMember(call.user),
  }
}

/** What teachers see of their own classes. They publish in their own app; here they try the tasks and share them. */
export const family = defineFamily({
  signedIn: {
    '/api/teach/classroom/for/teacher': classList,
    '/api/teach/homework/for/teacher': call => published(call, ownClasses(call).map(({ id }) => id).filter(id => id === Number(call.params.class_id))),
    '/api/teach/teacher/homeworks': call => published(call, ownClasses(call).map(({ id }) => id)),
  },
})
