/*
 * Runs the contest history page against a faked API, user, textbook and configuration. Each test
 * opens the page as the app would, with load before show, and then reads the state or the
 * arguments of the list calls, which are the pupil, the grade and the page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createHistoryRank } from './historyRank'

const result = (rank: number) => ({ date_at: '2026-03-05', score: 90, rank })
const api = { list: vi.fn(), dates: vi.fn(async () => ['2026-03-05']) }
const config = vi.fn(async (): Promise<{ grade?: number }> => ({}))
let userid = 7

beforeEach(() => {
  userid = 7
  api.list.mockReset().mockResolvedValue({ list: [], summary: {} })
})

async function openPage(query = {}, grade_id?: number) {
  const history = createHistoryRank({ user: () => ({ userid }), api: api as never, book: () => ({ grade_id }) as never, config })
  history.load(query)
  await history.show()
  return history
}

test('ranks become steps of the curve, and only the newest five are on it', async () => {
  api.list.mockResolvedValue({ list: [9, 10, 50, 51, 0, 1].map(result), summary: {} })
  const { curve } = await openPage({ grade_id: '2' })
  // Rank 9 gives 5 - 0, rank 10 gives 5 - 1, and rank 50 has a step of its own. Ranks 51 and 0
  // share the bottom step, and the sixth result is left out.
  expect(curve.value.levels).toEqual([5, 4, 1, 0, 0])
  expect(curve.value.places).toEqual(['第9名', '第10名', '第50名', '第51名', '未上榜'])
  expect(curve.value.days[0]).toEqual(['03月', '05日'])
})

test('only an empty page ends the list, and a failed one is asked for again', async () => {
  api.list.mockResolvedValueOnce({ list: [result(1), result(2)], summary: {} }).mockRejectedValueOnce({ errMsg: 'request:fail' }).mockResolvedValueOnce({ list: [result(3)], summary: {} })
  const history = await openPage({ grade_id: '2' })
  await history.more()
  expect(history.state).toMatchObject({ failure: '网络不太好，请稍后再试', loading: false })
  for (let i = 0; i < 4; i++) await history.more()
  // Page 2 is asked for twice because the first try failed. Page 3 is empty, so the last two of
  // the four calls send nothing.
  expect(api.list.mock.calls.map(([, , page]) => page)).toEqual([1, 2, 2, 3])
  expect(history.state.list.map(({ rank }) => rank)).toEqual([1, 2, 3])
})

test('the grade is that of the ranking, else of the textbook, else the usual one', async () => {
  await openPage({ grade_id: '4' }, 3)
  await openPage({ grade_id: 'x' }, 3)
  config.mockResolvedValueOnce({ grade: 2 })
  await openPage()
  expect(api.list.mock.calls.map(([, grade]) => grade)).toEqual([4, 3, 2])
  const without = await openPage()
  // Without any grade the list isn't asked for at all, so the count stays at 3.
  expect([without.state.failure, api.list.mock.calls.length]).toEqual(['请先选择教材年级后重试', 3])
})

test('a classmate\'s results stay when another pupil signs in, the own ones don\'t', async () => {
  for (const query of [{ userid: '8', grade_id: '2' }, { grade_id: '2' }]) {
    userid = 7
    const history = await openPage(query)
    userid = 9
    history.hide()
    history.forget()
    await history.show()
  }
  // An id from the query outlasts forget; without one, the id is read from the session each time,
  // hence 7 and then 9.
  expect(api.list.mock.calls.map(([id]) => id)).toEqual(['8', '8', 7, 9])
})
