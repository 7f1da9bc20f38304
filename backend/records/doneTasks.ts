import { type Call, defineFamily, Refusal } from '../family.ts'
import { ids } from '../reading/store.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

type Plan = 'study' | 'review'

/** A finished task. Readings, games and dictations all finish tasks, so the record may be of any kind, or missing. */
interface DoneTask {
  userid: number
  plan: Plan
  task: number[]
  recordId: number
  score: number
  at: number
  /** When it was done for the first time. */
  since: number
}

const doneTasks = defineCollection<DoneTask>('done-tasks')

/** The tasks of study plans that a pupil has done, each with the time of the first time. */
export const doneStudyTasks = (world: World, userid: number): Map<number, number> => new Map(doneTasks(world).list()
  .filter(done => done.userid === userid && done.plan === 'study')
  .map(done => [done.task[0]!, done.since]))

/** Doing a task again keeps the newer result. */
function finish({ user, params, world }: Call, plan: Plan, ...parts: unknown[]) {
  const task = parts.flatMap(part => ids([part]))
  if (task.length < parts.length) throw new Refusal(400, '学习任务无效')
  const key = [user.userid, plan, ...task].join('-')
  const at = Date.now()
  doneTasks(world).put(key, {
    userid: user.userid,
    plan,
    task,
    recordId: Number(params.record_id) || 0,
    score: Number(params.score) || 0,
    at,
    since: doneTasks(world).get(key)?.since ?? at,
  })
}

/** Study and review plans hear here that a task is done. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/pre/study/done': call => finish(call, 'study', call.params.plan_id),
    '/api/product/yw/roda/plan/done': call => finish(call, 'review', call.params.book_id, call.params.day, call.params.article_id),
  },
  controls: {
    'done-tasks': (_, world) => doneTasks(world).list(),
  },
})
