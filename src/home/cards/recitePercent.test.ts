/*
 * Checks that percentages round up without floating-point excess, stay within 0 to 100, and fall
 * back to 0 for an empty or unknown collection.
 */
import { expect, test } from 'vitest'
import { homeRecitePercent } from './recitePercent'

test.each([
  [1, 300, 1],
  [7, 100, 7],
  [29, 100, 29],
  [80, 75, 100],
  [-3, 75, 0],
  [5, 0, 0],
  [undefined, 75, 0],
])('%s of %s poems are %i percent', (recite_count, total_count, percent) => {
  expect(homeRecitePercent({ recite_count, total_count })).toBe(percent)
})

test('a collection without an answer stands at 0', () => {
  expect(homeRecitePercent(undefined)).toBe(0)
})
