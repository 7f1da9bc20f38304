/*
 * Sends six purchases in a row through `payOnce` and compares the keys that reach `send`. All use
 * the default storage, so each step depends on the ones before.
 */
import { expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { payOnce } from './payOnce'

test('a purchase keeps its key until the server has answered it, and another one has its own', async () => {
  const keys: string[] = []
  const buy = (purchase: string, answer: () => Promise<unknown>) => payOnce(purchase, (key) => {
    keys.push(key)
    return answer()
  }).catch(() => {})
  const lost = vi.fn().mockRejectedValue({ errMsg: 'request:fail timeout' })
  const broken = vi.fn().mockRejectedValue(new ApiError('请求失败', 0))

  await buy('7:pen', lost)
  await buy('7:book', lost)
  await buy('7:pen', broken)
  await buy('7:pen', async () => 'yours')
  await buy('7:pen', vi.fn().mockRejectedValue(new ApiError('mirel不足', 400)))
  await buy('7:pen', lost)
  // Success clears the pen's first key, and the refusal with 400 clears the next, so the last try
  // draws another one.
  const [first, book, second, third, refused, later] = keys
  expect([second, third]).toEqual([first, first])
  expect(new Set([first, book, refused, later]).size).toBe(4)
})
