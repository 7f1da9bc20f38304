import { isWithCards, levelTasks } from '../../src/study/classes/homeworkKinds.ts'
import type { LevelList, LevelPlan, LevelPlanCheck, LevelTask, RankAnswer, RankRow } from '../../src/study/classes/teachRecords.ts'
import { asDateTime } from '../accounts.ts'
import { books, stages } from '../content/books.ts'
import { wordWithId } from '../content/vocabulary.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { missedInArcade } from '../games/arcadeReports.ts'
import { missedInElimination } from '../games/elimination.ts'
import { ids } from '../params.ts'
import { findClassmate } from '../reading/classmates.ts'
import { recordsOfStudyTasks } from '../records/doneTasks.ts'
import { remembered } from '../remembered.ts'
import { madeAt } from '../workDates.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { belongsTo, classWith, ownPupil, type Pupil, pupils, pupilsIn, pupilsOf } from './classes.ts'
import { kinds } from './kinds.ts'
import { bookCard, isConsolidation, isGame, type Level, levelsOf } from './levelPlans.ts'
import { pupilCard, viewersChild } from './ranks.ts'
import { countForChild, siblingsWork } from './records.ts'
import { at, hasEnded, timeStatus } from './tasks.ts'

/** A way of levels that a teacher opened for a class. */
interface ClassPlan {
  id: number
  classId: number
  notice: string
  /** Days from today. */
  published: number
  ends: number
  /** Ids of the books, and how many levels each fills. */
  review: [book: number, levels: number]
  preview?: [book: number, levels: number]
  /** So many tasks a day are enough. */
  mostADay?: number
  /** So many tasks 小语 has done already, and when. */
  begun?: { tasks: number, days: number }
}

const XIAOYU = 5001
const [LAST_TERM, NEXT_TERM] = [139442, 145366]

const plans: ClassPlan[] = [
  { id: 8801, classId: 6001, notice: '小岛闯关', published: -6, ends: 40, review: [LAST_TERM, 6], preview: [NEXT_TERM, 4], begun: { tasks: 4, days: -1 } },
  { id: 8802, classId: 6001, notice: '古诗小路', published: -5, ends: 20, review: [LAST_TERM, 2], preview: [NEXT_TERM, 6] },
  { id: 8803, classId: 6001, notice: '每天三小步', published: -4, ends: 30, review: [LAST_TERM, 6], mostADay: 3, begun: { tasks: 3, days: 0 } },
  { id: 8804, classId: 6001, notice: '复习热身', published: -20, ends: 3, review: [LAST_TERM, 3], begun: { tasks: 9, days: -10 } },
  { id: 8805, classId: 6001, notice: '一起读诗', published: -30, ends: -15, review: [LAST_TERM, 4], begun: { tasks: 5, days: -20 } },
  { id: 8806, classId: 6002, notice: '朗读社闯关', published: -3, ends: 45, review: [LAST_TERM, 6], preview: [NEXT_TERM, 4] },
]

const IDS_OF_A_PLAN = 1000
// Study plans and the camp report their tasks to the same call, so the camp's ids lie far above.
const CAMP = 10 ** 13
const CAMP_LEVELS: [number, number] = [6, 4]

interface DoneLevelTask { at: number, recordId: number, /** Ids of the words that went wrong. */ missed: number[] }

/** The tasks that a child has done, by child and plan. Brothers and sisters each go their own way. */
const ways = defineCollection<Record<number, DoneLevelTask>>('level-ways')
/** Former versions kept each task by itself, by child and task. */
const formerTasks = defineCollection<DoneLevelTask>('level-tasks')

const levelsOfPlan = remembered(({ id, review, preview }: ClassPlan) =>
  levelsOf({ review: review[0], preview: preview?.[0] }, [review[1], preview?.[1] ?? 0], id * IDS_OF_A_PLAN))

function planWith(id: unknown) {
  const plan = plans.find(known => known.id === Number(id))
  if (!plan) throw new Refusal(404, '这个计划已经删除')
  return plan
}

/** Without a child of its own in the class, such as when a teacher looks around, an account walks the way for itself. */
const walkerOf = ({ params, user, world }: Call) => Number(params.student_id) ? ownPupil(world, user, { student: params.student_id }).id : -user.userid

const wayKey = (plan: ClassPlan, walker: number) => `${plan.id}-${walker}`

function wayOf(world: World, plan: ClassPlan, walker: number): Record<number, DoneLevelTask> {
  return ways(world).get(wayKey(plan, walker)) ?? {}
}

/** Of a child that is here no more. */
export const forgetWays = (world: World, child: number): void => plans.forEach(plan => ways(world).delete(wayKey(plan, child)))

export function takeOverLevelTasks(world: World): void {
  for (const [key, done] of formerTasks(world).entries()) {
    const [, walker, id] = key.match(/^(-?\d+)-(\d+)$/)!.map(Number)
    const plan = plans.find(({ id: plan }) => plan === Math.floor(id! / IDS_OF_A_PLAN))
    if (plan) ways(world).put(wayKey(plan, walker!), { [id!]: done, ...wayOf(world, plan, walker!) })
  }
  formerTasks(world).clear()
}

function progress(world: World, plan: ClassPlan, walker: number) {
  const begun = walker === XIAOYU && plan.begun ? levelsOfPlan(plan).flatMap(({ tasks }) => tasks).slice(0, plan.begun.tasks) : []
  return new Map([
    ...begun.map(({ id }): [number, DoneLevelTask] => [id, { at: at(plan.begun!.days, 0), recordId: 0, missed: [] }]),
    ...Object.entries(wayOf(world, plan, walker)).map(([id, done]): [number, DoneLevelTask] => [Number(id), done]),
  ])
}

/** What went wrong in the game of a level is there to be mended in the same level. */
function withState({ no, tasks }: Level, isDone: (id: number) => boolean, missedIn: (id: number) => number[] = () => []) {
  const missed = [...new Set(tasks.filter(isGame).flatMap(({ id }) => missedIn(id)))]
  return {
    level_no: no,
    is_done: tasks.every(({ id }) => isDone(id)) ? 1 : 0,
    list: tasks.map((task): LevelTask => ({ ...task, sections: isConsolidation(task) ? missed : task.sections, is_done: isDone(task.id) ? 1 : 0 })),
  }
}

function completedLevels(world: World, plan: ClassPlan, walker: number): number {
  const done = progress(world, plan, walker)
  return levelsOfPlan(plan).filter(({ tasks }) => tasks.every(({ id }) => done.has(id))).length
}

function planList({ params, user, world }: Call): { list: LevelPlan[] } {
  const child = ownPupil(world, user, { student: params.student_id })
  const room = classWith({ roomId: Number(params.classroom_id) })
  const list = plans.filter(({ classId }) => classId === room?.id && child.classes.includes(classId)).map((plan): Whole<LevelPlan> => {
    const [practice_days, completed_levels] = [levelsOfPlan(plan).length, completedLevels(world, plan, child.id)]
    const endAt = at(plan.ends, 21)
    const [publish_at, end_at] = [at(plan.published, 8), endAt].map(time => asDateTime(time).slice(0, 16))
    return {
      id: plan.id, notice: plan.notice, practice_days, completed_levels, is_done: completed_levels === practice_days ? 1 : 0,
      publish_at, end_at, time_status_id: timeStatus(hasEnded({ endAt })),
    }
  })
  return { list }
}

function levelList(call: Call): LevelList {
  const plan = planWith(call.params.plan_id)
  const done = progress(call.world, plan, walkerOf(call))
  const today = [...done.values()].filter(task => task.at >= at(0, 0)).length
  return {
    list: levelsOfPlan(plan).map(level => withState(level, id => done.has(id), id => done.get(id)?.missed ?? [])),
    is_daily_limit_reached: plan.mostADay && today >= plan.mostADay ? 1 : 0,
    review_book: bookCard(plan.review[0], call.world.origin),
    preview_book: bookCard(plan.preview?.[0], call.world.origin),
  }
}

/** In each half of the map a level opens when all before it are done. */
function isOpen(world: World, plan: ClassPlan, walker: number, wanted: Level): boolean {
  const done = progress(world, plan, walker)
  const before = levelsOfPlan(plan).filter(({ no, tasks }) => no < wanted.no && tasks[0]!.type === wanted.tasks[0]!.type)
  return before.every(({ tasks }) => tasks.every(({ id }) => done.has(id)))
}

function finish(call: Call): void {
  const { params, user, world } = call
  const id = Number(params.task_id)
  const plan = planWith(Math.floor(id / IDS_OF_A_PLAN))
  const walker = walkerOf(call)
  const level = levelsOfPlan(plan).find(({ tasks }) => tasks.some(task => task.id === id))
  if (!level) throw new Refusal(404, '没有找到这个关卡任务')
  if (!isOpen(world, plan, walker, level)) throw new Refusal(403, '当前环节未解锁哦~')
  const { action, entity_id: article, sections } = level.tasks.find(task => task.id === id)!
  // What leaves a record counts as the same homework would.
  const result = isWithCards(action) ? undefined : kinds[levelTasks[action]].take(call, { article, words: sections.flatMap(word => wordWithId(word) ?? []) })
  const child = pupils(world).get(walker)
  if (result && child) countForChild(world, child.memberId, result)
  const recordId = Number(params.record_id) || 0
  const isSiblings = ({ id }: Pupil) => id !== walker && Object.values(wayOf(world, plan, id)).some(done => done.recordId === recordId)
  if (recordId && pupilsOf(world, user).some(isSiblings)) throw siblingsWork()
  const way = wayOf(world, plan, walker)
  ways(world).put(wayKey(plan, walker), { ...way, [id]: { at: way[id]?.at ?? madeAt(params), recordId, missed: ids(params.error_items) } })
}

/** The first of the account's children whose class runs a plan leads the way. */
function classPlan({ user, world }: Call): LevelPlanCheck {
  const own = pupilsOf(world, user).flatMap(({ classes }) => classes)
  const running = plans.find(({ classId, ends }) => own.includes(classId) && ends >= 0)
  return running ? { has_plan: 1, class_id: running.classId } : { has_plan: 0 }
}

/** Classmates are somewhere on the way, each at another place. */
const levelsBy = (world: World, plan: ClassPlan, { id, accounts: [userid = 0] }: Pupil) =>
  findClassmate(userid) ? (id * 3 + plan.id) % (levelsOfPlan(plan).length + 1) : completedLevels(world, plan, id)

function levelRank({ params, user, world }: Call): RankAnswer {
  const plan = planWith(params.plan_id)
  if (!belongsTo(world, user, plan.classId)) throw new Refusal(404, '这个计划已经删除')
  const rows = pupilsIn(world, { id: plan.classId }).map(pupil => ({ pupil, completed_levels: levelsBy(world, plan, pupil) }))
    .sort((a, b) => b.completed_levels - a.completed_levels)
    .map(({ pupil, completed_levels }, i): { pupil: Pupil, row: RankRow } => ({ pupil, row: { ...pupilCard(world, pupil), completed_levels, rank: completed_levels ? i + 1 : undefined } }))
  const child = viewersChild(world, user, plan.classId, ({ id }) => id === Number(params.student_id))
  const own = rows.find(({ pupil }) => pupil.id === child?.id)
  return { list: rows.filter(({ row }) => row.completed_levels).map(({ row }) => row), my_rank: own?.row ?? null, notice: plan.notice }
}

/** The camp reviews a book and looks ahead into the one that follows it on the shelf. */
function camp({ params, user, world }: Call) {
  const shelf = stages.flatMap(stage => stage.books)
  const review = books.find(({ book_id }) => book_id === Number(params.book_id))
  if (!review) throw new Refusal(404, '没有找到这本教材')
  const preview = shelf.slice(shelf.findIndex(({ book_id }) => book_id === review.book_id)).find(({ term }) => term === 1)?.book_id
  const levels = levelsOf({ review: review.book_id, preview }, CAMP_LEVELS, CAMP + review.book_id * IDS_OF_A_PLAN)
  const tasks = levels.flatMap(level => level.tasks)
  const done = recordsOfStudyTasks(world, user.userid, tasks.map(({ id }) => id))
  const missedIn = (id: number) => [missedInArcade, missedInElimination].flatMap(missed => missed(world, done.get(id) ?? 0))
  const plans = levels.map(level => withState(level, id => done.has(id), missedIn)).map(({ level_no, ...level }) => ({ day: level_no, ...level }))
  return {
    plans,
    percentage: Math.floor(100 * tasks.filter(({ id }) => done.has(id)).length / tasks.length),
    review_book: bookCard(review.book_id, world.origin),
    preview_book: bookCard(preview, world.origin),
  }
}

/** Maps of daily levels: for a class, or for a pupil alone. */
export const family = defineFamily({
  signedIn: {
    '/api/teach/student/level/plan/list': planList,
    '/api/teach/student/level/task/list': levelList,
    '/api/teach/student/level/task/submit': finish,
    '/api/teach/student/level/plan/check': classPlan,
    '/api/teach/level/rank': levelRank,
    '/api/product/yw/summer/challenge/progress': camp,
  },
})
