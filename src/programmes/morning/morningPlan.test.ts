/*
 * Checks which grade, week and day the morning plan opens, what it fetches again, and what it does
 * with late, lost or refused answers. openPlan goes through a visit, load and then show, on top of
 * `kept`, so several visits within one test share what was stored. Questions wait in dialogs.queue
 * until the test answers them, and pages that were opened are collected in `outside`. Weeks, days
 * and grades are indexes from 0 in the plan's state, but numbers from 1 in requests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { saveBookHistory } from '@/core/books/history'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import { createMorningPlan } from './morningPlan'
import { currentPlanDay, MorningReadApi } from './morningReadApi'
import type { MorningWeek } from './answers'

/**
 * The mock below is lifted above the imports, and so must be what it refers to.
 */
const outside = vi.hoisted(() => ({ opened: [] as object[] }))
vi.mock('@/core/router/router', async original => ({
  ...await original<object>(),
  navigate: async (_: string, to: object) => {
    outside.opened.push(to)
    return { status: 'success' }
  },
}))

const text = { id: 5, title: '静夜思', total_times: 1, done_times: 0 }
/**
 * days(true, false) gives day 1 with one text done and day 2 with none. The tests tell done from
 * undone by done_count, as the text itself is the same on each day.
 */
const days = (...done: boolean[]) => done.map((isDone, i) => ({ day: i + 1, done_count: isDone ? 1 : 0, total_count: 1, articles: [text] }))
const fullWeek = (week: number): MorningWeek => ({ week, day_plans: days(true, false) })

/**
 * Only the first week comes with its days. The others are empty and have to be asked for when they
 * are opened.
 */
const api = {
  morningPlan: vi.fn(async () => [fullWeek(1), { week: 2, day_plans: [] }, { week: 3, day_plans: [] }] as MorningWeek[]),
  week: vi.fn(async (_user: unknown, _grade: number, week: number) => fullWeek(week)),
  statistic: vi.fn(async () => ({ read_count: 3 })),
  mark: vi.fn(async () => null),
  reset: vi.fn(async () => {}),
  shareImage: async () => '',
}
let kept: Map<string, unknown>

beforeEach(() => {
  kept = new Map()
  // The book history goes through the app's own storage, not `kept`, so it has to be removed
  // separately.
  storage.remove('book-history')
  outside.opened = []
  // A question left over from one test would be the first in the queue of the next.
  dialogs.queue = []
  // By itself this forgets calls, not implementations: one that was set without "Once" can outlast
  // its test.
  vi.clearAllMocks()
})

async function openPlan(query = {}, calls: Pick<MorningReadApi, keyof typeof api> = api) {
  // Hides the imported storage of the same name. It writes to `kept`, where the next visit finds
  // the grade.
  const storage = { getRaw: (key: string) => kept.get(key) as never, setRaw: (key: string, value: unknown) => void kept.set(key, value) }
  const plan = createMorningPlan({ api: calls, user: () => ({ userid: 7 }), storage })
  plan.load(query)
  await plan.show()
  return plan
}

// In the first row the day at index 1 was skipped, yet index 3 opens: the day after the last
// finished one counts, not the first gap. When all are done the last day stays open, and without
// days there is -1.
test.each([
  [[true, false, true, false], 3],
  [[true, true], 1],
  [[false, false], 0],
  [[], -1],
])('of the days %j the open one is %i', (done, open) => {
  expect(currentPlanDay(days(...done))).toBe(open)
})

// grade_id 1 is index 0. So the link "0" names the textbook's own grade and still holds the next
// time, while "1" holds for one visit, after which 4 is back. "6" gives way to the 4 of the last
// visit.
test.each([['0', 4, 0, 0], ['1', 4, 1, 4], ['6', 4, 4, 4], ['', undefined, 0, 0]])('grade %j of the link, %j of the last visit: %i, the next time %i', async (classIndex, last, grade, next) => {
  saveBookHistory({ book_id: 119480, grade_id: 1 })
  if (last !== undefined) kept.set('morning-reading-grade-index', last)
  expect((await openPlan({ classIndex })).state.grade).toBe(grade)
  expect((await openPlan()).state.grade).toBe(next)
})

test('the grade of a guessed textbook makes way for one that was picked, and for that of the chosen textbook', async () => {
  await openPlan({ classIndex: '5' })
  saveBookHistory({ book_id: 132948, grade_id: 2, isGuess: true })
  const plan = await openPlan({ classIndex: '1' })
  expect(plan.state.grade).toBe(1)
  // A grade picked by hand outdoes the link "1", though that matches the guessed textbook with
  // grade_id 2. The link "3" wins again further down, because it matches a textbook that was
  // really chosen, with grade_id 4.
  plan.selectGrade(4)
  expect((await openPlan({ classIndex: '1' })).state.grade).toBe(4)
  saveBookHistory({ book_id: 160080, grade_id: 4 })
  expect((await openPlan({ classIndex: '3' })).state.grade).toBe(3)
})

test('a week is fetched once, until something may have changed: a finished week opens the next', async () => {
  const plan = await openPlan()
  plan.selectWeek(1)
  await vi.waitFor(() => expect(plan.state.week).toBe(1))
  plan.selectWeek(0)
  // Going back to the first week costs no request. The single call was for the second.
  expect([plan.state.week, api.week.mock.calls.length]).toEqual([0, 1])

  // After the page was left, what it knows is in doubt: the open week is asked for on return, and
  // the other when it is opened, which makes three calls.
  plan.hide()
  await plan.show()
  expect(api.week).toHaveBeenLastCalledWith(7, 1, 1)
  plan.selectWeek(1)
  expect(api.week).toHaveBeenCalledTimes(3)
})

test('of a plan that comes whole the first week opens', async () => {
  // Both weeks have days here, so the last one with days would be index 1. Index 0 has to open all
  // the same.
  api.morningPlan.mockResolvedValueOnce([fullWeek(1), fullWeek(2)])
  expect((await openPlan()).state.week).toBe(0)
})

test('the last choice of a week counts, whichever answer comes last', async () => {
  const plan = await openPlan()
  let answer!: (week: MorningWeek) => void
  // Holds back the answer for index 1, while the later choice, index 2, is answered at once.
  api.week.mockReturnValueOnce(new Promise(resolve => answer = resolve))
  plan.selectWeek(1)
  plan.selectWeek(2)
  await vi.waitFor(() => expect(plan.state.week).toBe(2))
  answer(fullWeek(2))
  // Gives a wrongly accepted answer the chance to take effect before the check.
  await Promise.resolve()
  expect([plan.state.week, plan.state.busy]).toEqual([2, ''])
})

test('a text is opened for its day, unless something before it is unfinished', async () => {
  const plan = await openPlan({ classIndex: '2', vacation_plan: '1:2:0' })
  const day = plan.currentWeek.value!.day_plans[1]!
  // Not awaited, as nobody answers the question. It has to be there at once, with no page opened.
  void plan.read({ ...text, disabled: true }, day)
  expect([dialogs.queue.length, outside.opened.length]).toEqual([1, 0])
  await plan.read(text, day)
  expect(outside.opened).toMatchObject([{ params: { id: 5, week: 1, day: 2, grade_id: 3, vacation_plan: '1:2:0' } }])
})

test('a text that was ticked off by hand is shown as the server has it', async () => {
  const plan = await openPlan()
  const day = plan.currentWeek.value!.day_plans[1]!
  // The answer has to come before the await: `mark` waits for it and would never end. 0 declines
  // and 1 agrees.
  const answerMark = async (index: number) => {
    const marked = plan.mark(day, text)
    dialogs.queue[0]!.answer(index)
    await marked
  }
  await answerMark(0)
  expect(api.mark).not.toHaveBeenCalled()
  await answerMark(1)
  expect(api.mark).toHaveBeenCalledWith(7, 1, 2, 5)
  // Only the agreed mark fetches the week again. The statistic was fetched at opening and once
  // more after the mark.
  expect([api.week.mock.calls.length, api.statistic.mock.calls.length]).toEqual([1, 2])
})

test('work that arrives late is shown without closing what is open, or dropping what the pupil is asked', async () => {
  const plan = await openPlan()
  plan.toggleDay(0)
  // This question stays unanswered during the refresh and must still work afterwards.
  const marked = plan.mark(plan.currentWeek.value!.day_plans[1]!, text)
  api.week.mockResolvedValueOnce({ week: 1, day_plans: days(true, true) })
  const refreshed = plan.refresh()
  // A refresh for late work runs in the background and doesn't show the page as busy.
  expect(plan.state.busy).toBe('')
  await refreshed
  expect([plan.state.day, plan.currentWeek.value!.day_plans[1]!.done_count]).toEqual([0, 1])
  dialogs.queue[0]!.answer(1)
  await marked
  expect(api.mark).toHaveBeenCalledOnce()
})

test('whoever opens another week while late work arrives finds both as they are by now', async () => {
  const plan = await openPlan()
  plan.selectWeek(1)
  await vi.waitFor(() => expect(plan.state.week).toBe(1))
  plan.selectWeek(0)

  // Nothing that is on its way knows the work: neither the old answer for the third week nor those that are kept.
  let answerOld!: (week: MorningWeek) => void
  api.week.mockReturnValueOnce(new Promise(resolve => answerOld = resolve))
  plan.selectWeek(2)
  // From here on each request knows the finished work, while the one held back above still brings
  // the old state.
  api.week.mockImplementation(async (_user, _grade, week) => ({ week, day_plans: days(true, true) }))
  const refreshed = plan.refresh()
  answerOld(fullWeek(3))
  await refreshed
  // The old state would show [1, 0], so [1, 1] proves that each week was fetched after the work
  // had arrived.
  for (const week of [2, 1, 0]) {
    plan.selectWeek(week)
    await vi.waitFor(() => expect(plan.state).toMatchObject({ week, busy: '' }))
    expect(plan.currentWeek.value!.day_plans.map(({ done_count }) => done_count)).toEqual([1, 1])
  }
})

test('without a network another week opens as it was known', async () => {
  const plan = await openPlan()
  plan.selectWeek(1)
  await vi.waitFor(() => expect(plan.state.week).toBe(1))
  plan.hide()
  api.week.mockRejectedValue({ errMsg: 'request:fail' })
  await plan.show()
  // The request for this week fails as well, so it can only open from what came with the plan.
  plan.selectWeek(0)
  await vi.waitFor(() => expect(plan.state).toMatchObject({ week: 0, busy: '' }))
})

test.each([
  ['that is gone by now', async () => ({ week: 1, day_plans: days(true, true) }), [1, 0, '']],
  ['that still holds', async () => ({ week: 1, day_plans: [{ ...days(true)[0]!, day: 2, articles: [{ ...text, disabled: true }] }] }), [0, 1, '']],
  ['without a network', () => Promise.reject({ errMsg: 'request:fail' }), [0, 0, '网络不太好，请稍后再试']],
])('what was read may have unlocked more than the page knows, so a lock is asked for before it is told: one %s', async (_, week, [opened, questions, toast]) => {
  const plan = await openPlan()
  // Used up by the show after `hide`, since openPlan gets the first week with the plan. The page
  // is left with a lock that may be outdated.
  api.week.mockRejectedValueOnce({ errMsg: 'request:fail' })
  plan.hide()
  await plan.show()
  // Cleared so that a toast found at the end can only come from `read`.
  dialogs.toast = null
  api.week.mockImplementationOnce(week)
  void plan.read({ ...text, disabled: true }, plan.currentWeek.value!.day_plans[1]!)
  await vi.waitFor(() => expect(plan.state.busy).toBe(''))
  await vi.waitFor(() => expect([outside.opened.length, dialogs.queue.length, dialogs.toast?.title ?? '']).toEqual([opened, questions, toast]))
})

test('without a network the plan opens as it was seen last, but never as it was before it was begun anew', async () => {
  let done = [true, false]
  let hasNetwork = true
  // Plays the server behind a real MorningReadApi. A reset takes effect even when its answer is
  // lost, because `done` changes before the network is checked.
  const request = async (path: string) => {
    if (path.endsWith('reset')) done = [false, false]
    if (!hasNetwork) throw { errMsg: 'request:fail' }
    const week = { week: 1, day_plans: days(...done) }
    return { data: path.endsWith('query') ? [week, { week: 2, day_plans: [] }] : week }
  }
  const open = () => openPlan({}, new MorningReadApi({ request } as never))
  const ticks = ({ currentWeek }: Awaited<ReturnType<typeof open>>) => currentWeek.value?.day_plans.map(({ done_count }) => done_count)

  const evening = await open()
  evening.hide()
  done = [true, true]
  await evening.show()
  hasNetwork = false
  // This visit has a MorningReadApi of its own, so the ticks must have been stored outside the
  // earlier one.
  expect(ticks(await open())).toEqual([1, 1])

  hasNetwork = true
  evening.toggle('reset')
  const reset = evening.reset()
  // The network goes while the reset is under way. The server has begun anew but the new plan
  // can't be fetched, so the old ticks must vanish both here and on the next visit.
  hasNetwork = false
  await reset
  expect([ticks(evening), evening.state.failure]).toEqual([undefined, '网络不太好，请稍后再试'])
  expect(ticks(await open())).toBeUndefined()
})

test('where only the answer gets lost, the page learns what became of it, and offers another try', async () => {
  const plan = await openPlan()
  plan.toggle('reset')
  // The reset is reported as failed, yet the week fetched next shows no day done: the server had
  // carried it out. The popup stays open for another try.
  api.reset.mockRejectedValueOnce({ errMsg: 'request:fail' })
  api.week.mockResolvedValueOnce({ week: 1, day_plans: days(false, false) })
  await plan.reset()
  await vi.waitFor(() => expect(plan.currentWeek.value!.day_plans[0]!.done_count).toBe(0))
  expect(plan.state).toMatchObject({ popup: 'reset', busy: '' })
})
