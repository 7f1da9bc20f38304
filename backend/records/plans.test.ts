// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { findText } from '../content/articles.ts'
import { books } from '../content/books.ts'
import { reviewDocuments } from '../content/reviewDocuments.ts'
import { startTestServer, type TestServer } from '../testing.ts'
import { earlierTimetable, type Task, timetable } from './timetables.ts'

/**
 * One server serves the whole file and nothing here resets it, so ticks stay from one test to the
 * next. A test that expects an untouched plan needs a pupil and a book that no earlier test has
 * ticked.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

// Nobody studies a collection of poems by plan.
const allTasks = books.filter(({ term }) => term).flatMap(({ book_id }) => [timetable, earlierTimetable].flatMap(write =>
  [write('final', book_id), write('summer', book_id), write('winter', book_id, 1), write('winter', book_id, 2)].flatMap(weeks => weeks!.flat(2))))

test('every task of every plan has an id of its own, and what it is about exists', () => {
  // A tick sends nothing but the task's id, so two tasks with one id, in whatever plan or
  // timetable, would be ticked together.
  expect(new Set(allTasks.map(({ id }) => id)).size).toBe(allTasks.length)
  expect(allTasks.filter(({ id }) => !Number.isSafeInteger(id))).toEqual([])
  const missing = allTasks.filter(({ action, entity_id: id = 0 }) => {
    if (action.startsWith('review-')) return !reviewDocuments.some(document => document.id === id)
    if (action.startsWith('textbook-') || action === 'must-recite') return !findText(id)
    // The entity_id of a word task lies 100,000 above the id of its text: 600101 is looked up as
    // 500101. An action that fits none of these branches isn't looked up.
    return action.startsWith('word-') && !findText(id - 100_000)
  })
  expect(missing).toEqual([])
})

test('a task that was done stays done, for this pupil and only in this plan', async () => {
  const [one, other] = [await server.signIn('无班学生'), await server.signIn('两天新生')]
  const plan = async (token: string, path: string, params = {}) => (await server.call(`/api/product/yw/pre/study/plans${path}`, { book_id: 3002381, ...params }, token)).data
  const { plans } = await plan(one.token, '/v2', { level: 1 })
  const task: Task = plans.week2.day1.list[0]
  expect(task).toMatchObject({ action: 'textbook-listen', is_done: false, week: 2, day: 1 })

  await server.call('/api/product/yw/pre/study/done', { plan_id: task.id }, one.token)
  const after = await plan(one.token, '/v2', { level: 1 })
  // A list in toMatchObject must have the same length, so this also says that the day has three
  // tasks.
  expect(after).toMatchObject({ days: 1, plans: { week2: { day1: { list: [{ is_done: true }, { is_done: false }, { is_done: false }] } } } })
  expect((await plan(other.token, '/v2', { level: 1 })).days).toBe(0)
  // Without a level this path answers with the summer plan, whose tasks have other ids than the
  // ticked one.
  expect((await plan(one.token, '')).days).toBe(0)
})

test('half a year after its latest tick a plan begins anew, and no tick goes before', async () => {
  const BOOK = 3002381
  const [first, second, third] = timetable('final', BOOK)!.flat(2) as [Task, Task, Task]
  const start = Date.now()
  /** The pupil signs in again: no session lasts so long. */
  const after = (days: number) => {
    vi.setSystemTime(start + days * 24 * 60 * 60 * 1000)
    return planner('两天新生', BOOK)
  }
  // Date alone is faked, so that the timers behind the requests keep running.
  vi.useFakeTimers({ toFake: ['Date'] })
  try {
    await (await after(0)).tick([first])
    await (await after(150)).tick([second])
    // The first tick is 320 days old by now, but the latest one 170, so both still count.
    expect((await (await after(320)).look()).done).toEqual([first.id, second.id])
    // Now the latest tick is 190 days old, which is more than half a year, and both old ones are
    // gone.
    const later = await after(340)
    await later.tick([third])
    expect((await later.look()).done).toEqual([third.id])
  }
  finally {
    vi.useRealTimers()
  }
})

test('who had begun a plan before the book got more texts goes on with it', async () => {
  const [BOOK, LISTENED, MOCK_EXAM] = [160_570, 16_057_001_001, 16_057_001_029]
  const { token } = await server.signIn('五天新生')
  // This tick decides which timetable is shown: an unfinished earlier one stays while some task of
  // it is ticked and none of the current one is.
  await server.call('/api/product/yw/pre/study/done', { plan_id: LISTENED }, token)
  const { plans } = (await server.call('/api/product/yw/pre/study/plans/v2', { book_id: BOOK, level: 1 }, token)).data
  expect(plans.week1.day1.list[0]).toMatchObject({ id: LISTENED, title: '《示儿》', is_done: true })
  expect(Object.keys(plans)).toHaveLength(3)
  expect(plans.week3.day1.list[0]).toMatchObject({ id: MOCK_EXAM, action: 'review-mock-exam' })
})

/** A pupil who does the tasks of a plan, in whichever timetable. */
async function planner(name: string, book_id: number) {
  const { token } = await server.signIn(name)
  return {
    tick: async (tasks: Task[]) => {
      for (const { id } of tasks) await server.call('/api/product/yw/pre/study/done', { plan_id: id }, token)
    },
    async look() {
      const { plans, percentage } = (await server.call('/api/product/yw/pre/study/plans/v2', { book_id, level: 1 }, token)).data
      // Weeks, days and lists are flattened in the order of the answer, so the ids can be compared
      // with a timetable after flat(2).
      const tasks: Task[] = Object.values<Record<string, { list: Task[] }>>(plans).flatMap(days => Object.values(days).flatMap(({ list }) => list))
      return { percentage, ids: tasks.map(({ id }) => id), done: tasks.filter(({ is_done }) => is_done).map(({ id }) => id) }
    },
  }
}

/** A pupil can't tick what is solved on paper. */
const toTick = (tasks: Task[]) => tasks.filter(({ action }) => !action.startsWith('review-'))
const idsOf = (tasks: Task[]) => tasks.map(({ id }) => id)
const timetablesOf = (book: number) => [earlierTimetable('final', book).flat(2), timetable('final', book)!.flat(2)] as const

test('who has finished a plan that was shorter than the one of today gets the whole term', async () => {
  const BOOK = 139_442
  const [earlier, current] = timetablesOf(BOOK)
  const { tick, look } = await planner('五天新生', BOOK)
  // With one task left to tick, the earlier timetable isn't finished and stays.
  await tick(toTick(earlier).slice(0, -1))
  expect((await look()).ids).toEqual(idsOf(earlier))
  await tick(toTick(earlier).slice(-1))
  const { ids, done } = await look()
  expect(ids).toEqual(idsOf(current))
  // The ticks were given to the earlier ids; inBoth carries them over to the current tasks of the
  // same matter.
  expect(done.length).toBeGreaterThan(earlier.length / 2)
})

test('a plan that was as long as the one of today stays finished', async () => {
  const BOOK = 119_480
  const [earlier] = timetablesOf(BOOK)
  const { tick, look } = await planner('五天新生', BOOK)
  await tick(toTick(earlier))
  // The review tasks were never ticked, yet 100 is reached, because the percentage leaves them out
  // of both its numbers.
  expect(await look()).toMatchObject({ ids: idsOf(earlier), percentage: 100 })
})

test('a device that still shows the earlier timetable ticks the same tasks, and takes none away', async () => {
  const BOOK = 3_002_380
  const [earlier, current] = timetablesOf(BOOK)
  const { tick, look } = await planner('两天新生', BOOK)
  for (const turn of [0, 1, 2, 3]) {
    // Turn 0 ticks task 0 here and task 1 of the earlier timetable, turn 3 tasks 6 and 7, together
    // the first eight. Since a current task has a tick from the start, the current timetable is
    // the one shown.
    await tick([current[2 * turn]!])
    await tick([earlier[2 * turn + 1]!])
  }
  expect(await look()).toMatchObject({ ids: idsOf(current), done: idsOf(current.slice(0, 8)) })
})
