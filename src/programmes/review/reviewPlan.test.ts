/*
 * Runs the review plan with its API or the server's answers faked, and checks which book opens,
 * which texts can be recited and what becomes of a failed call or a hidden page. `openPlan` loads
 * and shows a plan as the page would; a tap is then judged by the dialog in the state or by the
 * page noted in `outside.opened`. The API mocks are shared by the tests, and only `list` is set
 * anew before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api as server } from '@/core/services'
import { createReviewPlan } from './reviewPlan'
import { reviewPlanApi } from './reviewPlanApi'

/**
 * Vitest moves `vi.mock` above the imports, so what its factory refers to is hoisted too.
 * `navigate` looks `opened` up at each call, which lets the tests replace the list.
 */
const outside = vi.hoisted(() => ({ opened: [] as object[] }))
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: (_: string, to: object) => void outside.opened.push(to) }))

const stages = [
  { stage_id: 1, stage: '小学', books: [{ book_id: 1, book: '一上' }, { book_id: 2, book: '一下' }] },
  { stage_id: 2, stage: '初中', books: [{ book_id: 7, book: '七上' }] },
  { stage_id: 3, stage: '高中', books: [{ book_id: 10, book: '必修' }] },
]
/**
 * The flags stand for the day's texts, whose ids count from 1: `day('2026-03-02', true, false)` is
 * day 2 with text 1 done and text 2 open.
 */
const day = (date: string, ...done: boolean[]) => ({ date, day: Number(date.slice(-2)), week: 1, articles: done.map((is_done, i) => ({ id: i + 1, is_done, record_id: 5 })) })
const plans = [day('2026-03-01', true), day('2026-03-02', true, false), day('2026-03-03', false, false), day('2026-03-04', false)]

const api = { books: vi.fn(async () => stages), list: vi.fn(), start: vi.fn(async () => {}), reset: vi.fn(async () => {}) }
beforeEach(() => {
  outside.opened = []
  api.list.mockReset().mockResolvedValue({ status: 'started', today: '2026-03-03', plans })
})

async function openPlan(query = {}, stored: unknown = null, calls: Partial<typeof reviewPlanApi> = {}) {
  const plan = createReviewPlan({ user: () => ({ userid: 7 }), api: { ...api, ...calls }, memory: { getRaw: () => stored, setRaw() {} } as never, current: () => ({ book_id: 2 }) })
  plan.load(query)
  await plan.show()
  return plan
}

// The stored book 7 wins over the link's 1, and a link over book 2 of the home page. `1x` is
// parsed as 1, the second place, and 5 falls back to the first. Three books remain because stage 3
// is left out.
test.each([
  ['the pupil chose it before', { bookId: '1' }, 7, '七上'],
  ['a shared link names it', { bookId: '7' }, null, '七上'],
  ['the place in the list is there', { classIndex: '1x' }, null, '一下'],
  ['there is no such place', { classIndex: '5' }, null, '一上'],
  ['it is the textbook of the home page', {}, null, '一下'],
])('a book is open because %s', async (_, query, stored, name) => {
  const { selectedBook, state } = await openPlan(query, stored)
  expect([selectedBook.value?.name, state.books.length]).toEqual([name, 3])
})

type Plan = ReturnType<typeof createReviewPlan>
test.each<[string, string, string, (plan: Plan) => unknown]>([
  ['makes way for that of the next textbook where it was only looked at', 'not-start', '七上', () => {}],
  ['stays where it was picked', 'not-start', '一下', plan => plan.select(1)],
  ['stays where it runs', 'started', '一下', () => {}],
  ['stays where it was begun, though the answer was lost', 'not-start', '一下', (plan) => {
    // `write` notes the book before it calls the server, so the rejection can't undo the choice.
    // `open` has to come first, as `write` does nothing unless its dialog is open.
    api.start.mockRejectedValueOnce({ errMsg: 'request:fail' })
    plan.open('start')
    return plan.write('start')
  }],
])('the plan of a textbook %s', async (_, status, expected, act) => {
  // Both visits share this memory: the second, with textbook 7 on the home page, shows whether the
  // first left book 2 behind.
  let stored: unknown = null
  const memory = { getRaw: () => stored, setRaw: (_: string, id: unknown) => { stored = id } } as never
  const openWith = async (book_id: number) => {
    const plan = createReviewPlan({ user: () => ({ userid: 7 }), api, memory, current: () => ({ book_id }) })
    await plan.show()
    return plan
  }
  api.list.mockResolvedValue({ status, today: '2026-03-03', plans })
  await act(await openWith(2))
  expect((await openWith(7)).selectedBook.value?.name).toBe(expected)
})

test('whoever is behind makes up for it first, and nobody recites ahead', async () => {
  const { read, state, fetch } = await openPlan()
  const tap = (dayIndex: number, place = 0) => {
    state.modal = ''
    outside.opened = []
    read(state.days[dayIndex]!.articles[place]!, dayIndex)
    return state.modal || outside.opened[0]
  }
  // Day 2 still has an open text, which blocks today; the fourth day is refused as future before
  // the open texts are looked at.
  expect([tap(2), tap(3)]).toEqual(['incomplete', 'future'])
  expect(tap(1, 1)).toMatchObject({ url: '/pkgReading/pages/recite/index', params: { id: 2, day: 2, channel: 'roda', book_id: 2 } })
  expect(tap(0)).toMatchObject({ url: '/pkgReading/pages/reciteScore/index', params: { scoreid: 5 } })

  api.list.mockResolvedValue({ status: 'started', today: '2026-03-03', plans: [plans[0], ...plans.slice(2)] })
  await fetch()
  // Without day 2 nobody is behind, and only earlier days count: text 2 opens although text 1 of
  // the same day is undone.
  expect([tap(1, 1), tap(1)]).toMatchObject([{ params: { id: 2 } }, { params: { id: 1 } }])

  // A day that isn't in the plan lies behind it.
  api.list.mockResolvedValue({ status: 'started', today: '', plans: plans.slice(3) })
  await fetch()
  expect(tap(0)).toMatchObject({ params: { id: 1 } })
})

test('a plan that was begun is shown a moment later, but not to a hidden page', async () => {
  vi.useFakeTimers()
  const plan = await openPlan()
  for (const leaves of [false, true]) {
    api.list.mockClear()
    plan.open('start')
    await plan.write('start')
    expect(plan.state.modal).toBe('')
    if (leaves) plan.hide()
    // 600 outlasts the pause of 500 after a start. The leaving round comes last, since both rounds
    // use the same plan and it stays hidden.
    await vi.advanceTimersByTimeAsync(600)
    expect(api.list).toHaveBeenCalledTimes(leaves ? 0 : 1)
  }
  vi.useRealTimers()
})

test('a failed first load can be tried again in place', async () => {
  api.list.mockRejectedValueOnce({ errMsg: 'request:fail timeout' })
  const { state, fetch } = await openPlan()
  expect([state.failure, state.loading]).toEqual(['网络不太好，请稍后再试', false])
  await fetch()
  expect([state.failure, state.days.length]).toEqual(['', 4])
})

test('without a network the plan goes on by the device\'s day, and lets a child recite on that is up to date by its own account', async () => {
  // Only `Date` is faked, so timers run on as usual. Months count from 0: this is 3 March.
  vi.useFakeTimers({ now: new Date(2026, 2, 3, 18), toFake: ['Date'] })
  const request = vi.spyOn(server, 'request').mockResolvedValue({ data: { status: 'started', today: '2026-03-03', plans } } as never)
  await openPlan({}, null, { list: reviewPlanApi.list })
  vi.setSystemTime(new Date(2026, 2, 4, 7))
  request.mockRejectedValue({ errMsg: 'request:fail' })
  const { state, read } = await openPlan({}, null, { list: reviewPlanApi.list })
  expect(state.days.map(({ today, previous }) => today ? 'today' : previous ? 'past' : 'future')).toEqual(['past', 'past', 'past', 'today'])
  // Days 2 and 3 have open texts, which would block the fourth in a fresh list; for an old one
  // `read` skips that check.
  read(state.days[3]!.articles[0]!, 3)
  expect(outside.opened).toHaveLength(1)
  vi.useRealTimers()
})
