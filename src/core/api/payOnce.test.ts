/*
 * Follows the key of a purchase through lost answers, successes, refusals and time. Both tests
 * collect the keys that `payOnce` hands to the sending function and compare them.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ApiError } from './errors'
import { payOnce } from './payOnce'

afterEach(() => void vi.useRealTimers())

test('a purchase keeps its key until the server has answered it, and another one has its own', async () => {
  const keys: string[] = []
  const buy = (purchase: string, answer: () => Promise<unknown>) => payOnce(purchase, (key) => {
    keys.push(key)
    return answer()
  }).catch(() => {})
  const lost = vi.fn().mockRejectedValue({ errMsg: 'request:fail timeout' })
  // Code 0 means that no server has judged the call, so the key stays.
  const broken = vi.fn().mockRejectedValue(new ApiError('请求失败', 0))

  await buy('7:pen', lost)
  await buy('7:book', lost)
  await buy('7:pen', broken)
  await buy('7:pen', async () => 'yours')
  await buy('7:pen', vi.fn().mockRejectedValue(new ApiError('mirel不足', 400)))
  await buy('7:pen', lost)
  const [first, book, second, third, refused, later] = keys
  expect([second, third]).toEqual([first, first])
  // Success and refusal each end a key, so the two later tries for the pen have new ones.
  expect(new Set([first, book, refused, later]).size).toBe(4)
})

test('after an hour the same purchase is a new one, unless it is kept for longer', async () => {
  vi.useFakeTimers()
  const lost = vi.fn().mockRejectedValue({ errMsg: 'request:fail timeout' })
  const buy = (purchase: string, sameFor?: number) => payOnce(purchase, lost, sameFor).catch(() => {})
  // The tries come after 0, 59 and 61 minutes. A repeat doesn't renew the hour, so the pen's third
  // key is new.
  for (const minutes of [0, 59, 2]) {
    vi.advanceTimersByTime(minutes * 60_000)
    await buy('7:pen')
    await buy('7:draw', Infinity)
  }
  const [pen, draw, ...later] = lost.mock.calls.map(([key]) => key)
  expect(later.map(key => [pen, draw].indexOf(key))).toEqual([0, 1, -1, 1])
})
