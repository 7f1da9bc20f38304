/*
 * Checks which calls of the API lead to a request of their own, and how the rows of the lists are
 * made uniform. The fake server numbers its prizes, so two equal codes mean one shared draw, and
 * `keys` gathers the repeat keys that were sent. Fake timers set how long ago a draw succeeded.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { InviteApi } from './inviteApi'
import { normalizeInviteRow } from './records'

const request = vi.fn()
let api: InviteApi

beforeEach(() => {
  vi.useFakeTimers()
  let draws = 0
  request.mockReset().mockImplementation(async () => ({ data: { prize_code: `prize-${++draws}` } }))
  api = new InviteApi({ request })
})
const keys = () => request.mock.calls.map(([, { repeat_key }]) => repeat_key)

test('taps that follow at once share a draw, and later ones draw anew', async () => {
  const [first, second] = await Promise.all([api.draw(7), api.draw(7)])
  vi.advanceTimersByTime(999)
  expect([first, second, await api.draw(7)]).toEqual(Array(3).fill({ prize_code: 'prize-1' }))
  expect(await api.draw(8)).toEqual({ prize_code: 'prize-2' })
  // Now 1000 ms have passed since the first draw, and sharing ends exactly there.
  vi.advanceTimersByTime(1)
  expect(await api.draw(7)).toEqual({ prize_code: 'prize-3' })
  expect(request).toHaveBeenCalledWith('/api/product/invite/activity/draw', { repeat_key: expect.any(String), invite_activity: 6 })
})

test('a draw whose answer got lost is asked for again; one that was refused is not', async () => {
  request.mockRejectedValueOnce(new TypeError('request:fail')).mockRejectedValueOnce(new ApiError('暂无抽奖机会', 400))
  await expect(api.draw(7)).rejects.toThrow()
  await expect(api.draw(7)).rejects.toThrow('暂无抽奖机会')
  await api.draw(7)
  const [lost, refused, drawn] = keys()
  // The lost draw keeps its key for the next try; the refusal settles it, so the third draw gets a
  // new one.
  expect([refused === lost, drawn === refused]).toEqual([true, false])
})

// A row without an id takes its userid, or else its time and nickname joined by a colon. Points
// sent as text become numbers.
test.each([
  [{ userid: 3, nickname: '小满', avatar: 'https://a.example/default_user_logo.png' }, { id: 3, avatar: '/static/home/default_user_logo.png' }],
  [{ nickname: '小满', created_at: '2026-09-01' }, { id: '2026-09-01:小满', time: '2026-09-01', mirel: 0 }],
  [{ id: 1, reward_title: '邀请', point_amount: '500', status: 0 }, { title: '邀请', mirel: 500, statusText: '重新领取' }],
  [{ id: 1, prize_name: 'mirel', prize_type: '1', status: 1 }, { title: 'mirel', statusText: '已到账' }],
  [{ id: 1, prize_type: 2, status: 1 }, { statusText: '已激活' }],
])('the row %o reads as %o', (row, expected) => {
  expect(normalizeInviteRow(row)).toMatchObject(expected)
})
