/*
 * Pins the step back over a month's start, a leap day and New Year, and that single digits stay
 * unpadded.
 */
import { expect, test } from 'vitest'
import { yesterdayText } from './yesterdayText'

test.each([
  [[2025, 3, 7], '2025-3-6'],
  [[2024, 3, 1], '2024-2-29'],
  [[2025, 1, 1], '2024-12-31'],
  [[2025, 10, 10], '2025-10-9'],
] as const)('the day before %s is %s', ([year, month, day], expected) => {
  expect(yesterdayText(new Date(year, month - 1, day, 0, 30))).toBe(expected)
})
