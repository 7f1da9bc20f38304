import { type Call, defineFamily, Refusal } from '../family.ts'
import { ids } from '../params.ts'
import { madeAt } from '../repeats.ts'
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

const studyTasks = (world: World, userid: number) => doneTasks(world).where('userid', userid).filter(({ plan }) => plan === 'study')

/** The tasks of study plans that a pupil has done, each with the time of the first time. */
export const doneStudyTasks = (world: World, userid: number): Map<number, number> =>
  new Map(studyTasks(world, userid).map(done => [done.task[0], done.since]))

/** The same tasks, each with its latest record; 0 for a task that leaves none. */
export const recordsOfStudyTasks = (world: World, userid: number): Map<number, number> =>
  new Map(studyTasks(world, userid).map(done => [done.task[0], done.recordId]))

/** Doing a task again keeps the newer result. */
function finish({ user, params, world }: Call): void {
  const [id] = ids([params.plan_id])
  if (!id) throw new Refusal(400, '学习任务无效')
  const key = `${user.userid}-study-${id}`
  const at = madeAt(params)
  doneTasks(world).put(key, {
    userid: user.userid,
    plan: 'study',
    task: [id],
    recordId: Number(params.record_id) || 0,
    score: Number(params.score) || 0,
    at,
    since: doneTasks(world).get(key)?.since ?? at,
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
