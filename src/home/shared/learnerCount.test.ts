/*
 * Checks that counts are cut down to whole ten thousands and unreadable ones become 0.
 */
import { expect, test } from 'vitest'
import { formatLearnerCount } from './learnerCount'

test.each([
  [9999, '9999'],
  [10_000, '1w+'],
  ['25300', '2w+'],
  [undefined, '0'],
  ['many', '0'],
])('%j learners are shown as %s', (count, shown) => {
  expect(formatLearnerCount(count)).toBe(shown)
})
