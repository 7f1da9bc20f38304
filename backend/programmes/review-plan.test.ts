// @vitest-environment node
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startTestServer } from '../testing.ts'

const server = await startTestServer()
afterAll(() => server.close())
// Brings the real clock back even when a test fails before doing so itself.
afterEach(() => vi.useRealTimers())

/** A collection of three poems; textbooks get more. */
const BOOK = 3_900_103
let pupil: string
beforeEach(async () => {
  await server.control('reset')
  pupil = (await server.signIn()).token
})

/**
 * A test may pass its own book_id, as params are spread last.
 */
const call = async (name: string, params: object = {}, token = pupil) => (await server.call(`/api/product/yw/roda/${name}`, { book_id: BOOK, ...params }, token)).data

test('a text is recited once and gone over on four later days', async () => {
  const before = await call('plans')
  // Before the start there is a single day, which names all three poems without any schedule.
  expect([before.status, before.plans[0].articles.length]).toEqual(['not-start', 3])
  await call('plan/start')
  const { plans } = await call('plans')
  // Three texts begin on days 1, 6 and 11, since i * 16 / 3 is rounded down; the first then
  // returns 1, 3, 6 and 14 days later.
  const daysOf = (id: number) => plans.filter((day: { articles: { id: number }[] }) => day.articles.some(article => article.id === id)).map(({ day }: { day: number }) => day)
  expect(daysOf(plans[0].articles[0].id)).toEqual([1, 2, 4, 7, 15])
})

test('neither a weaker repetition nor a second start undoes a day, and a reset does only for this pupil and book', async () => {
  await call('plan/start')
  const { plans: [{ day, articles: [{ id }] }] } = await call('plans')
  const recite = (score: number, record_id: number) => call('plan/done', { day: String(day), article_id: id, score, record_id })
  // One point below the pass mark of 80: the attempt is kept, but doesn't count as done.
  await recite(79, 1)
  expect((await call('plans')).plans[0].articles[0].is_done).toBe(false)
  await recite(90, 2)
  // 60 doesn't beat the stored 90, so record 2 stays.
  await recite(60, 3)
  await call('plan/start')
  const { plans: [first], ...progress } = await call('plans')
  // Three poems with five days each make 15 entries, and one of them is 6.67 percent, rounded to
  // 7. Day 1 holds just one poem, so it is complete.
  expect(progress).toMatchObject({ status: 'started', done_days: 1, done_percent: 7 })
  expect(first.articles).toMatchObject([{ is_done: true, record_id: 2 }])

  const { token: other } = await server.signIn('无班学生')
  await call('plan/reset', {}, other)
  expect((await call('plans')).status).toBe('started')
  await call('plan/reset')
  expect((await call('plans')).status).toBe('not-start')
})

test.each([
  ['none that is still to come', 0, [1]],
  ['any of a plan that begins only tomorrow, as its page offers them all', 1, [1, 2, 4]],
])('of a new plan\'s days a recital that arrives late ticks %s', async (_, clockAhead, ticked) => {
  // Only Date is faked, so that real timers go on working during the calls.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + clockAhead * 24 * 60 * 60 * 1000 })
  await call('plan/start')
  // Back on the real clock, a plan begun tomorrow makes today day 0. Below 1 every day is
  // accepted; with no shift today is day 1, and days 2 and 4 are turned down.
  vi.useRealTimers()
  const [{ articles: [{ id }] }] = (await call('plans')).plans
  for (const day of [1, 2, 4]) await call('plan/done', { day, article_id: id, score: 90, record_id: 5 })
  const isDone = ({ articles }: { articles: { is_done: boolean }[] }) => articles.some(({ is_done }) => is_done)
  expect((await call('plans')).plans.filter(isDone).map(({ day }: { day: number }) => day)).toEqual(ticked)
})

test('a plan that a former version began keeps the days of its texts, however many the book has now', async () => {
  const [TEXTBOOK, FIRST, SECOND] = [3_002_382, 500_117, 500_118]
  const upgraded = await startTestServer({
    prepare({ store }) {
      // The stored plan has no texts field, which sends the schedule to the earlier list of the
      // book's texts.
      store.collection('review-plans').put(`100001-${TEXTBOOK}`, { start: new Date().toISOString().slice(0, 10), done: { [`9-${SECOND}`]: { recordId: 5, score: 90 } } })
    },
  })
  const { token } = await upgraded.signIn()
  const { done_days, plans } = (await upgraded.call('/api/product/yw/roda/plans', { book_id: TEXTBOOK }, token)).data
  // Day 9 has only the second text due, so its one recitation completes the day.
  expect(done_days).toBe(1)
  // With two texts the second begins on day 1 + 16 / 2 = 9. Its review after six days falls on day
  // 15, together with the first one's last.
  expect(plans.map(({ day, articles }: { day: number, articles: { id: number }[] }) => [day, ...articles.map(({ id }) => id)]))
    .toEqual([[1, FIRST], [2, FIRST], [4, FIRST], [7, FIRST], [9, SECOND], [10, SECOND], [12, SECOND], [15, FIRST, SECOND], [23, SECOND]])
  await upgraded.close()
})
