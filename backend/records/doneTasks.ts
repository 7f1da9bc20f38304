import { type Call, defineFamily, Refusal } from '../family.ts'
import { ids } from '../params.ts'
import { madeAt } from '../workDates.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

/** A finished task. Readings, games and dictations all finish tasks, so the record may be of any kind, or missing. */
interface DoneTask {
  userid: number
  /** Once review plans left their tasks here, too. */
  plan: 'study'
  task: [id: number]
  recordId: number
  score: number
  at: number
  /** When it was done for the first time. */
  since: number
}

const doneTasks = defineCollection<DoneTask>('done-tasks', ['userid'])

/**
 * So long after its latest tick a plan begins anew: a year later it is the turn of a younger child with the same account.
 * Ticks never go one by one, or whoever takes their time would see them vanish.
 */
const A_PLAN_LASTS = 183 * 24 * 60 * 60 * 1000

/** What a pupil has done of one plan, which has these tasks, since it last began. */
function doneOf(world: World, userid: number, plan: Iterable<number>): DoneTask[] {
  const ids = new Set(plan)
  const newestFirst = doneTasks(world).where('userid', userid)
    .filter(({ plan, task }) => plan === 'study' && ids.has(task[0]))
    .sort((a, b) => b.at - a.at)
  const former = newestFirst.findIndex(({ at }, i) => (newestFirst[i - 1]?.at ?? Date.now()) - at > A_PLAN_LASTS)
  return former < 0 ? newestFirst : newestFirst.slice(0, former)
}

/** The ticked tasks of a study plan, each with the time of the first time. */
export const doneStudyTasks = (world: World, userid: number, plan: Iterable<number>): Map<number, number> =>
  new Map(doneOf(world, userid, plan).map(done => [done.task[0], done.since]))

/** The same tasks, each with its latest record; 0 for a task that leaves none. */
export const recordsOfStudyTasks = (world: World, userid: number, plan: Iterable<number>): Map<number, number> =>
  new Map(doneOf(world, userid, plan).map(done => [done.task[0], done.recordId]))

/** Doing a task again keeps the newer result. */
function finish({ user, params, world }: Call): void {
  const [id] = ids([params.plan_id])
  if (!id) throw new Refusal(400, '学习任务无效')
  const key = `${user.userid}-study-${id}`
  const at = madeAt(params)
  const before = doneTasks(world).get(key)
  doneTasks(world).put(key, {
    userid: user.userid,
    plan: 'study',
    task: [id],
    recordId: Number(params.record_id) || 0,
    score: Number(params.score) || 0,
    at,
    since: before && at - before.at < A_PLAN_LASTS ? before.since : at,
  })
}

/** Study plans hear here that a task is done. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/pre/study/done': finish,
  },
  controls: {
    'done-tasks': (_, world) => doneTasks(world).list(),
  },
})
