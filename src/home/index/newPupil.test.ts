/*
 * Checks the age limit for new accounts and the mark that keeps the picker from opening again,
 * with the clock standing still at `NOW`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createdWithinDays, needsPicker, notePicker } from './newPupil'

const NOW = new Date('2026-12-22T12:00:00').getTime()
const DAY = 86_400_000

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: NOW })
})

// Exactly three days still count, one millisecond more does not; a time in the future or an
// unreadable one fails.
test.each<[unknown, boolean]>([
  [NOW - 3 * DAY, true],
  [String(NOW - 3 * DAY - 1), false],
  ['2026-12-20 08:00:00', true],
  [NOW + 1000, false],
  ['yesterday', false],
  [undefined, false],
])('an account of %s is at most three days old: %s', (created, expected) => {
  expect(createdWithinDays(created, 3)).toBe(expected)
})

test('the picker opens by itself once in three days, and only for the newest pupils', () => {
  const pupil = { userid: 7, createtime: NOW - DAY }
  expect([needsPicker(pupil), needsPicker({ userid: 8, createtime: NOW - 400 * DAY })]).toEqual([true, false])
  notePicker()
  expect(needsPicker(pupil)).toBe(false)
})
