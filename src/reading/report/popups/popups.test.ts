/*
 * Tests the figures and pictures that cheer a pupil up, and the course of a reward claim from
 * opening to closing. Chance is passed in as a function and time runs on fake timers, so every
 * result is exact. The claim tests share their mocks: `beforeEach` resets closing, toast and
 * claiming, but not `refresh`, so a test that counts its calls clears it first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createRewardClaim, rewardAction } from '@/components/rewards/rewardClaim'
import { ApiError } from '@/core/api/errors'
import { encouragementPicture, surpassedShare } from './encouragement'

// For 84 and .002 the step is floor(500 × .002) = 1, so 8099 + 1 gives 81%. For 99 and .999 it is
// floor(401 × .999) = 400, which ends at 99.99%; only a score above 99 reaches 100%.
test.each([[84, 0, '80.99%'], [84, .002, '81%'], [85, .999, '90.98%'], [99, 0, '95.99%'], [99, .999, '99.99%'], [100, 0, '100%']])('a score of %i with the chance %f surpasses %s', (score, chance, share) => {
  expect(surpassedShare(score, () => chance)).toBe(share)
})

test('juniors have pictures of their own', () => {
  // The scores lie on both sides of 70, where 'p' turns to 'm'. A chance of .99 picks the last
  // picture: 5 for primary school, 4 for juniors.
  expect(encouragementPicture(69, 1, () => .99)).toMatch('/report/primary/1_p_5.png')
  expect(encouragementPicture(70, 2, () => .99)).toMatch('/report/middle/2_m_4.png')
})

const gift = { id: 1, name: '铅笔', cover: '', vip_point_num: 300 }
const data = { record_id: 9, un_gain_point: 30, vip_extra_point: 10, total_gain_point: 290, gift_goods: gift }
const claims = { recommend: vi.fn(async () => []), claim: vi.fn() }
const close = vi.fn()
const toast = vi.fn()
const refresh = vi.fn(async () => {})

beforeEach(() => {
  vi.useFakeTimers()
  close.mockReset()
  toast.mockReset()
  claims.claim.mockReset().mockResolvedValue({ total_usable_point: 130 })
})

/**
 * Opens a popup with a claim object of its own; `begin` must have finished before a test claims.
 */
async function openReward() {
  const reward = createRewardClaim({ user: () => ({ userid: 7 }), close, claims, points: { updatePoints: vi.fn(), askAnew: refresh }, toast })
  await reward.begin({ is_popup: true, is_complete: true, data })
  return reward
}

test('a claimed reward is counted up, cannot be claimed again, and closes after a second', async () => {
  const { state, claim } = await openReward()
  // The count starts at 20 and ends at the 30 of un_gain_point; the gap equals the 10 of
  // vip_extra_point.
  expect(state.displayed).toBe(20)
  await claim(data)
  await vi.advanceTimersByTimeAsync(10 * 20)
  expect(state).toMatchObject({ displayed: 25, usable: 130 })
  await claim(data)
  expect(claims.claim).toHaveBeenCalledOnce()
  // With the 200 ms from before this makes 999, one short of the second after which the popup
  // closes.
  await vi.advanceTimersByTimeAsync(799)
  expect([state.displayed, close.mock.calls.length]).toEqual([30, 0])
  await vi.advanceTimersByTimeAsync(1)
  expect(close).toHaveBeenCalledOnce()
})

test('a refused claim says why and can be repeated', async () => {
  // Only the first call is refused; the second falls back to the answer set in `beforeEach`.
  claims.claim.mockRejectedValueOnce(new Error('领取失败，请重试'))
  const { claim } = await openReward()
  await claim(data)
  expect(toast).toHaveBeenCalledExactlyOnceWith({ title: '领取失败，请重试' })
  await claim(data)
  expect(claims.claim).toHaveBeenCalledTimes(2)
})

test('a reward that was claimed elsewhere closes its popup and brings the balance up to date', async () => {
  // Unlike the plain error above, this final refusal closes the popup and refreshes the balance,
  // besides showing its message.
  claims.claim.mockRejectedValueOnce(new ApiError('这份奖励已经领取过了', 404, { final: true }))
  refresh.mockClear()
  const { claim } = await openReward()
  await claim(data)
  expect([toast.mock.calls, refresh.mock.calls.length, close.mock.calls.length]).toEqual([[[{ title: '这份奖励已经领取过了' }]], 1, 1])
})

test.each([
  ['is answered', () => ({ total_usable_point: 130 })],
  ['fails', () => { throw new Error('网络异常') }],
])('who closes the popup before the claim %s sees the right balance, and keeps the popup that is open by then', async (_, answer) => {
  refresh.mockClear()
  let arrive = () => {}
  // The claim stays open until `arrive` is called, and only then does `answer` return or throw.
  claims.claim.mockReturnValueOnce(new Promise<void>((resolve) => { arrive = resolve }).then(answer))
  const { begin, claim } = await openReward()
  const claimed = claim(data)
  // The first popup is put away and a second one opened while the claim is still on its way.
  await begin(null)
  await begin({ is_popup: true, is_complete: true, data })
  arrive()
  await claimed
  // Two seconds are longer than a claimed popup stays, so no call of `close` proves that the late
  // answer leaves the new popup alone. A late failure shows no toast either.
  await vi.advanceTimersByTimeAsync(2000)
  expect([refresh.mock.calls.length, close.mock.calls.length, toast.mock.calls.length]).toEqual([1, 0, 0])
})

test('who has earned little is first shown how to earn more', () => {
  // 290 points are just enough to claim at once; with 289 the pupil is sent to earn more.
  expect([rewardAction(data), rewardAction({ ...data, total_gain_point: 289 }), rewardAction({ will_exchange_goods: gift }), rewardAction({})]).toEqual(['claim', 'earn', 'exchange', 'choose'])
})
