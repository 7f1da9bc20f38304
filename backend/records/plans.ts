import { type Call, defineFamily, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'
import { ids } from '../reading/store.ts'

type Plan = 'study' | 'review' | 'class'

/** A finished task. Readings, games and dictations all finish tasks, so the record may be of any kind, or missing. */
interface DoneTask { userid: number, plan: Plan, task: number[], recordId: number, score: number, at: number }

const doneTasks = defineCollection<DoneTask>('done-tasks')

/** Doing a task again keeps the newer result. */
function finish({ user, params, world }: Call, plan: Plan, ...parts: unknown[]) {
  const task = parts.flatMap(part => ids([part]))
  if (task.length < parts.length) throw new Refusal(400, '学习任务无效')
  doneTasks(world).put([user.userid, plan, ...task].join('-'), {
    userid: user.userid, plan, task, recordId: Number(params.record_id) || 0, score: Number(params.score) || 0, at: Date.now(),
  })
}

/** Study plans hear here that a task is done. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/pre/study/done': call => finish(call, 'study', call.params.plan_id),
    '/api/product/yw/roda/plan/done': call => finish(call, 'review', call.params.book_id, call.params.day, call.params.article_id),
    '/api/teach/student/level/task/submit': call => finish(call, 'class', call.params.task_id),
  },
  controls: {
    'done-tasks': (_, world) => doneTasks(world).list(),
  },
})
