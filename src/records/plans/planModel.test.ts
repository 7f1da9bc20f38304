/*
 * Drives the plan model through whole page visits, with a map for the device, mocked calls for
 * textbooks and plans, and a mocked `navigate`. Most tests start with `open`, which creates a
 * model, hands it the page's query and waits for the first showing. They then tap, hide or show
 * again and check the state, the stored marks and the navigation. Mocks, map and user id are
 * shared by the tests and set back before each one, so a `mockResolvedValueOnce` must be queued
 * right before the step it is meant for.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs, dismissDialog } from '@/platform/dialogs'
import type { PlanTask } from './answers'
import type { PlanKind } from './planKinds'
import { createPlanModel } from './planModel'

// Replaces `navigate` alone; the router's other exports stay real.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

/**
 * Serves as both `storage` and `choices`, so selections and task tokens can be read from one
 * place.
 */
const stored = new Map<string, unknown>()
const storage = {
  getCache: <T>(key: string) => (stored.get(key) ?? null) as T | null,
  setMark: (key: string, value: unknown) => void stored.set(key, value),
}
/**
 * Both books are grade 2, in terms 1 and 2: the final plan offers both, winter only book 2, summer
 * only book 1.
 */
const catalog = [{ stage_id: 1, stage: '小学', books: [[1, 1], [2, 2]].map(([book_id, term]) => ({ book_id: book_id!, book: `第${book_id}册`, grade_id: 2, term })) }]
const books = vi.fn()
const query = vi.fn()
let userid = 7

/**
 * One task with a route, one whose action has none, and one that is already done.
 */
const tasks: PlanTask[] = [{ id: 8, action: 'textbook-listen', entity_id: 55 }, { id: 9, action: 'sing' }, { id: 10, action: 'word-learn', is_done: 1 }]
/**
 * Each argument is the number of days in a week: weeksOf(3, 2) gives week1 with day1 to day3 and
 * week2 with day1 and day2.
 */
const weeksOf = (...days: number[]) => ({ plans: Object.fromEntries(days.map((count, week) => [`week${week + 1}`, Object.fromEntries(Array.from({ length: count }, (_, day) => [`day${day + 1}`, tasks]))])) })

beforeEach(() => {
  setActivePinia(createPinia())
  stored.clear()
  userid = 7
  vi.mocked(navigate).mockReset()
  books.mockReset().mockResolvedValue(catalog)
  query.mockReset().mockResolvedValue(weeksOf(3, 2))
  dialogs.toast = null
})

async function open(kind: PlanKind, queryOfPage: Record<string, string> = {}, status = 1) {
  const model = createPlanModel({ kind, userid: () => userid, api: { books, query }, storage, choices: storage, status })
  model.load(queryOfPage)
  await model.show()
  return model
}

// With weeks of 3 and 2 days, week 5 is cut to index 1 and day 2 to that week's last index, 1. 'x'
// isn't a number and becomes 0, while -1 stays because it means that all days are closed.
test.each([
  [undefined, 0, 0],
  [{ week_index: 5, day_index: 2 }, 1, 1],
  [{ week_index: 'x', day_index: -1 }, 0, -1],
])('with %j kept, the plan opens at week %s and day %s', async (selection, week, day) => {
  if (selection) stored.set('final_review_plan_select:book_id=2', selection)
  const { state } = await open('final', { book_id: '2' })
  expect(state).toMatchObject({ week, day, book: { book_id: 2 } })
})

// Indexes outside the plan change nothing: week 2 and day 9 don't exist, so week 1 stays open at
// its first day.
test('a tap on the open day closes it, a tap on a week opens its first day, and both are remembered', async () => {
  const model = await open('final')
  model.day(0)
  expect(model.state).toMatchObject({ day: -1 })
  expect(stored.get('final_review_plan_select:book_id=1')).toEqual({ week_index: 0, day_index: -1 })
  model.week(1)
  model.week(2)
  model.day(9)
  expect(model.state).toMatchObject({ week: 1, day: 0 })
})

// The first tab's answer is held back until the second tab has its single week; the three weeks
// that arrive afterwards must not replace it.
test('the winter plan\'s tabs have tasks of their own, and an answer for the other tab comes too late', async () => {
  const model = await open('winter')
  let answerFirst = (_: object) => {}
  query.mockReturnValueOnce(new Promise((resolve) => { answerFirst = resolve })).mockResolvedValueOnce(weeksOf(1))
  model.menu('plan_overview')
  model.menu('preview_adv')
  await vi.waitFor(() => expect(model.state.weeks).toHaveLength(1))
  answerFirst(weeksOf(1, 1, 1))
  // Lets the late answer's promise callbacks run before the state is checked.
  await new Promise(setImmediate)
  expect(model.state).toMatchObject({ loading: false, weeks: [{}] })
  expect(query).toHaveBeenLastCalledWith('winter', 2, 'preview_adv')
})

// No book is chosen yet when the tab changes, and still the plan must be asked for exactly once.
test('a tab that is chosen while the textbooks are on their way gets its tasks, too', async () => {
  const model = createPlanModel({ kind: 'winter', userid: () => userid, api: { books, query }, storage, choices: storage, status: 1 })
  model.load({})
  void model.show()
  model.menu('preview_adv')
  await vi.waitFor(() => expect(model.state.weeks).toHaveLength(2))
  expect([query.mock.calls.length, model.state.stages.length]).toEqual([1, 1])
})

// The model reads the user id through a function, so the change from 7 to 8 reaches it. `forget`
// drops weeks and progress but keeps the chosen book, which is why the textbooks are asked for
// only once.
test('another pupil gets a plan of their own for the same book', async () => {
  const model = await open('final', { book_id: '2' })
  query.mockResolvedValueOnce(weeksOf(1))
  userid = 8
  model.hide()
  model.forget()
  expect(model.state).toMatchObject({ weeks: [], info: null, book: { book_id: 2 } })
  await model.show()
  expect(model.state.weeks).toHaveLength(1)
  expect(books).toHaveBeenCalledOnce()
})

// Each `show` repeats just what is still needed: the textbooks until one is chosen, afterwards the
// plan alone.
test('what didn\'t come can be asked for again, and a shown plan survives a failure', async () => {
  books.mockRejectedValueOnce(new Error())
  const model = await open('final')
  expect([model.state.failure, dialogs.toast?.title]).toEqual(['教材加载失败，请重试', '教材加载失败，请重试'])
  query.mockRejectedValueOnce(new Error())
  await model.show()
  expect(model.state.failure).toBe('请求失败')
  await model.show()
  expect(model.state).toMatchObject({ failure: '', weeks: [{}, {}] })
  query.mockRejectedValueOnce(new Error())
  await model.show()
  expect(model.state.weeks).toHaveLength(2)
})

// A final plan reopens a done task, a summer plan refuses it. Summer also stores no token, so its
// one accepted task raises the navigations from two to three and leaves `vacation_plan` unset.
test('a task leaves its token for the practice that can\'t find it in the address', async () => {
  const final = await open('final')
  const [listen, unknown, done] = final.currentDays[0]!.list
  final.open(listen!)
  expect(navigate).toHaveBeenLastCalledWith('navigateTo', { url: '/pkgReading/pages/newDetail/index', params: { vacation_plan: 'textbook-listen:8:55', id: 55, book_id: 1, group: 'extra' } })
  expect(stored.get('final_review_vacation_plan')).toBe('textbook-listen:8:55')
  final.open(unknown!)
  expect([dialogs.toast?.title, stored.get('final_review_vacation_plan')]).toEqual(['跳转失败，请联系管理员', 'textbook-listen:8:55'])
  final.open(done!)
  expect(navigate).toHaveBeenCalledTimes(2)

  const summer = await open('summer')
  summer.open(done!)
  summer.open(listen!)
  expect(navigate).toHaveBeenCalledTimes(3)
  expect(stored.has('vacation_plan')).toBe(false)
})

// Hiding the page within the two seconds stops the way home, and the next showing starts the wait
// anew. The dialog of the first showing is still open then, so no second one may join it.
test.each([[2, '活动已结束，即将跳转首页'], [0, '活动还未开始，即将跳转首页']])('a plan of status %s leads home', async (status, content) => {
  vi.useFakeTimers()
  const model = await open('winter', {}, status)
  model.hide()
  vi.advanceTimersByTime(2000)
  expect(navigate).not.toHaveBeenCalled()
  await model.show()
  expect(dialogs.queue.map(dialog => dialog.content)).toEqual([content])
  vi.advanceTimersByTime(2000)
  expect(navigate).toHaveBeenCalledExactlyOnceWith('switchTab', { url: '/pages/index/index' })
  expect(books).not.toHaveBeenCalled()
  dismissDialog()
  vi.useRealTimers()
})
