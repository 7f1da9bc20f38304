/*
 * Checks, on a clock that jumps nine hours, that retries happen unasked only within an hour of the
 * last sound or tap.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createComeback } from './comeback'

beforeEach(() => void vi.useFakeTimers({ now: 0 }))

test.each([
  ['a dead spot in the morning interrupts only what sounded then', true, 1],
  ['a phone that slept all night, and hears only then of a failure, wakes nobody', false, 0],
])('%s', async (_, hasSounded, times) => {
  const comeback = createComeback(() => true)
  // A `drop` during the comeback's own attempt is no wish of the pupil's, so the hour still counts
  // from 0.
  const again = vi.fn(() => comeback.drop())
  comeback.failed(again)
  await vi.advanceTimersByTimeAsync(2000)
  // Its own attempt is under way.
  again.mockClear()
  vi.setSystemTime(Date.now() + 9 * 3_600_000)
  if (hasSounded) comeback.succeeded()
  comeback.failed(again)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(again).toHaveBeenCalledTimes(times)
})
