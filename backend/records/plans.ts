import type { PlanDay, PlanDayAnswer, PlanInfo, PlanTask } from '../../src/records/plans/answers.ts'
import { PUPIL } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { doneStudyTasks } from './doneTasks.ts'
import { byMatter, earlierTimetable, type Level, MORE, MUST, type Plan, type Task, timetable } from './timetables.ts'

const DAY = 24 * 60 * 60 * 1000

/** This pupil began two days ago. */
const begun = (weeks: Task[][][]) => (weeks[0] ?? []).slice(0, 2)
  .flatMap((tasks, day) => tasks.map((task): [number, number] => [task.id, Date.now() - (2 - day) * DAY]))

const entries = <T, U>(list: T[], name: string, shape: (item: T) => U) => Object.fromEntries(list.map((item, index) => [`${name}${index + 1}`, shape(item)]))

/** The review plan is one list a day; the holiday plans tell what must be learnt from what may be. */
function dayOf(plan: Plan, tasks: PlanTask[]): PlanDayAnswer {
  if (plan === 'final') return { week: tasks[0]!.week, day: tasks[0]!.day, day_desc: tasks[0]!.day_desc, list: tasks } satisfies PlanDay
  return Object.fromEntries([MUST, MORE].map(name => [name, tasks.filter(task => task.type_cn === name)]).filter(([, group]) => group!.length))
}

/** What is ticked, with the same task of the other timetable: of several devices one may still show that. */
function inBoth(ticked: Map<number, number>, one: Task[][][], other: Task[][][]): Map<number, number> {
  const done = new Map(ticked)
  const twins = byMatter(other)
  for (const [matter, id] of byMatter(one)) {
    const pair = [id, twins.get(matter) ?? id]
    const times = pair.flatMap(id => ticked.get(id) ?? [])
    if (times.length) for (const id of pair) done.set(id, Math.min(...times))
  }
  return done
}

/** The tasks that get a tick once they are done. What is printed and solved on paper gets none. */
const toTick = (weeks: Task[][][]) => weeks.flat(2).filter(({ action }) => !action.startsWith('review-'))

/** Whoever has begun the earlier timetable goes on with it to its end. One that was shorter then makes room for the whole term. */
function isShown(earlier: Task[][][], current: Task[][][], ticked: Map<number, number>): boolean {
  const [left, all] = [toTick(earlier), toTick(current)]
  const isTicked = ({ id }: Task) => ticked.has(id)
  return left.some(isTicked) && !all.some(isTicked) && (left.length >= all.length || !left.every(isTicked))
}

function answer({ params, user, world }: Call, plan: Plan, level: Level = 1): Whole<PlanInfo> {
  const bookId = Number(params.book_id)
  const [current, earlier] = [timetable(plan, bookId, level), earlierTimetable(plan, bookId, level)]
  if (!current) throw new Refusal(404, '没有找到这本教材')
  const ticked = doneStudyTasks(world, user.userid, [current, earlier].flat(3).map(({ id }) => id))
  const weeks = isShown(earlier, current, ticked) ? earlier : current
  const done = new Map([...user.userid === PUPIL ? begun(weeks) : [], ...inBoth(ticked, current, earlier)])
  const timesIn = (weeks: Task[][][]) => toTick(weeks).flatMap(task => done.get(task.id) ?? [])
  const withState = (tasks: Task[]) => dayOf(plan, tasks.map((task): Whole<Pick<PlanTask, 'is_done'>> & PlanTask => ({ ...task, is_done: done.has(task.id) })))
  return {
    plans: entries(weeks, 'week', days => entries(days, 'day', withState)),
    percentage: Math.floor(100 * timesIn(weeks).length / (toTick(weeks).length || 1)),
    days: new Set([current, earlier].flatMap(timesIn).map(time => new Date(time).toDateString())).size,
  }
}

/** The timetables of the study plans, with what the pupil has done of them. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/pre/study/plans/v2': call => answer(call, 'final'),
    '/api/product/yw/pre/study/plans': (call) => {
      const level = Number(call.params.level)
      return level === 1 || level === 2 ? answer(call, 'winter', level) : answer(call, 'summer')
    },
  },
})
