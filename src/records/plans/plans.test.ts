/*
 * Checks the parts beneath the plan model one by one: which textbooks a plan offers and begins
 * with, what is asked of the server, how its answer becomes weeks and days, and where a task
 * leads. One small catalog feeds the tests of filtering and choosing, and the expected values
 * depend on the order of its stages and books. The request function is mocked, while the keeping
 * of answers runs through the real storage service.
 */
import { expect, test, vi } from 'vitest'
import type { TextbookStage } from '@/core/books/answers'
import { PlanApi } from './planApi'
import type { PlanInfo, PlanTask } from './answers'
import { choosePlanBook, filterPlanBooks } from './planBooks'
import type { PlanKind, PlanTab } from './planKinds'
import { buildPlanWeeks } from './planWeeks'
import { resolvePlanTaskRoute } from './taskRoutes'

/**
 * Leaves out `book_name`, so the names expected below are the ones filled in from `book`.
 */
const book = (book_id: number, name: string, grade_id: number, term: number) => ({ book_id, book: name, grade_id, term })

/**
 * Books 1, 3 and 4 share grade 3 and term 1, and only 3 is marked as new. It sits between the
 * others to show that it replaces the earlier book and isn't replaced by the later one.
 */
const catalog: TextbookStage[] = [
  { stage_id: 1, stage: '小学', books: [book(1, '三年级上册', 3, 1), book(2, '三年级下册', 3, 2), book(3, '三年级上册【新】', 3, 1), book(4, '三年级上册', 3, 1)] },
  { stage_id: 2, stage: '初中', books: [book(5, '七年级下册', 7, 2)] },
  { stage_id: 3, stage: '高中', books: [book(6, '必修 上册', 10, 1), book(7, '必修 下册', 10, 2)] },
]

// In the final plan book 3 takes over the place of book 1, so it comes before book 2, and its name
// loses the mark. Summer keeps term 1 in the first two stages and everything in the third; the
// second stage has only a term 2 book and drops out.
test.each<[PlanKind, [string, string[]][]]>([
  ['final', [['小学', ['3 三年级上册', '2 三年级下册']]]],
  ['winter', [['小学', ['2 三年级下册']], ['初中', ['5 七年级下册']], ['高中', ['7 必修 下册']]]],
  ['summer', [['小学', ['1 三年级上册', '3 三年级上册【新】', '4 三年级上册']], ['高中', ['6 必修 上册', '7 必修 下册']]]],
])('the books of the %s plan', (kind, expected) => {
  expect(filterPlanBooks(catalog, kind).map(({ stage, books }) => [stage, books.map(({ book_id, book_name }) => `${book_id} ${book_name}`)])).toEqual(expected)
})

// Book 1 isn't offered, but book 3 has the same grade and term and wins over the earlier book 2.
// Id 99 is in no catalog and book 5 isn't in the final plan, so the first choice is left.
test.each([
  ['2', 3, 2, 'the wanted book'],
  ['1', 2, 3, 'the new edition, because only that one is offered'],
  ['', 2, 2, 'the book of last time'],
  ['99', 5, 3, 'the first one when nothing else is offered'],
])('wanted "%s", earlier %s: book %s, %s', (wanted, earlier, expected) => {
  expect(choosePlanBook(filterPlanBooks(catalog, 'final'), catalog, wanted, earlier)?.book.book_id).toBe(expected)
})

test.each<[PlanKind, PlanTab, string, object]>([
  ['final', 'plan_overview', '/api/product/yw/pre/study/plans/v2', { level: 1 }],
  ['summer', 'preview_plan', '/api/product/yw/pre/study/plans', {}],
  ['winter', 'preview_plan', '/api/product/yw/pre/study/plans', { level: 1 }],
  ['winter', 'preview_adv', '/api/product/yw/pre/study/plans', { level: 2 }],
  ['winter', 'plan_overview', '/api/product/yw/pre/study/plans', { level: 2 }],
])('what the %s plan asks for on the tab %s', async (kind, tab, path, level) => {
  const request = vi.fn().mockResolvedValue({ data: {} })
  await new PlanApi({ request }, { query: vi.fn() }, () => 7).query(kind, 7, tab)
  expect(request).toHaveBeenCalledWith(path, { book_id: 7, ...level })
})

// Both final tabs send level 1 and so share a key: user 7 gets the kept answer when the second
// request fails. Nothing is kept for user 8, so the failure comes through.
test('without a network each child finds its own plan, whichever tab was open last', async () => {
  const request = vi.fn().mockResolvedValueOnce({ data: { days: 3 } }).mockRejectedValue({ errMsg: 'request:fail' })
  const apiOf = (userid: number) => new PlanApi({ request }, { query: vi.fn() }, () => userid)
  await apiOf(7).query('final', 7, 'plan_overview')
  expect(await apiOf(7).query('final', 7, 'preview_plan')).toEqual({ days: 3 })
  await expect(apiOf(8).query('final', 7, 'preview_plan')).rejects.toMatchObject({ errMsg: 'request:fail' })
})

const task = (id: number, more: Partial<PlanTask> = {}): PlanTask => ({ id, action: 'textbook-listen', ...more })

// The three days are a plain list, an object with `list`, and named groups beside a text that must
// be ignored.
test('weeks and days come in several shapes', () => {
  const plans: PlanInfo['plans'] = {
    week2: {
      day1: [task(1, { type_cn: '必学' }), task(2, { type_cn: '拓展', chapter_name: '山行' })],
      day2: { list: [task(3)], day: 5, week: 4, title: '第二单元' },
      day3: { b: [task(4, { type_cn: '二' })], a: [task(5, { type_cn: '一', day: 9 })], note: '不是任务' },
    },
  }
  // Task 3 has no numbers of its own, so mapping it puts the key's day 2 and week 2 in place of
  // the 5 and 4 beside its list. On the third day the last task's 9 holds. A group's label comes
  // from its last task.
  const final = buildPlanWeeks({ plans }, 'final')
  expect(final.map(({ week }) => week)).toEqual([2])
  expect(final[0]!.days.map(({ day, title, types }) => [day, title, types.map(({ label, list }) => [label, ...list.map(({ id }) => id)])])).toEqual([
    [1, '', [['拓展', 1, 2]]],
    [2, '第二单元', [['', 3]]],
    [9, '', [['二', 4], ['一', 5]]],
  ])
  // Winter plans don't read numbers from keys, so 1 stands in wherever a task has none, and titles
  // stay empty.
  const winter = buildPlanWeeks({ plans }, 'winter')
  expect(winter.map(({ week, days }) => [week, ...days.map(({ day, title }) => day + title)])).toEqual([[1, '1', '1', '9']])
  // With an empty list no task replaces the numbers beside it, so week 4 and day 6 stand.
  expect(buildPlanWeeks({ plans: { week3: { day1: { list: [], week: 4, day: 6 } } } }, 'winter')).toMatchObject([{ week: 4, days: [{ day: 6, list: [] }] }])
  expect(buildPlanWeeks({}, 'final')).toEqual([])
})

// Without an entity the final token ends in 0 and `id` is undefined, which JSON leaves out. Summer
// tokens have two parts only.
test.each<[PlanKind, Partial<PlanTask>, string | undefined]>([
  ['final', {}, '/pkgReading/pages/newDetail/index {"vacation_plan":"textbook-listen:8:0","book_id":7,"group":"extra"}'],
  ['summer', { entity_id: 55 }, '/pkgReading/pages/newDetail/index {"vacation_plan":"textbook-listen:8","id":55,"book_id":7,"group":"extra"}'],
  ['summer', { action: 'textbook-recite', entity_id: 55 }, '/pkgReading/pages/recite/index {"vacation_plan":"textbook-recite:8","id":55,"group":"extra"}'],
  ['final', { action: 'textbook-recite', entity_id: 55 }, '/pkgReading/pages/recite/index {"vacation_plan":"textbook-recite:8:55","id":55,"group":"extra","from_plan":"final_review"}'],
  ['winter', { action: 'sync-read' }, '/pkgSyncRead/pages/index/index {"grade_id":3}'],
  ['winter', { action: 'textbook-recite' }, undefined],
  ['summer', { action: 'sync-read' }, undefined],
  ['final', { action: 'sing' }, undefined],
])('in a %s plan %j leads to %s', (kind, more, expected) => {
  const route = resolvePlanTaskRoute(kind, task(8, more), { book_id: 7, grade_id: 3 })
  expect(route && `${route.url} ${JSON.stringify(route.params)}`).toBe(expected)
})
