import { beforeEach, expect, test, vi } from 'vitest'
import { createdWithinDays, newPupil } from './newPupil'

const NOW = new Date('2026-12-22T12:00:00').getTime()
const DAY = 86_400_000

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: NOW })
})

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

test('the picker opens once in three days for the newest pupils, the tip stays until it is closed', () => {
  const pupil = { userid: 7, createtime: NOW - DAY }
  expect([newPupil.needsPicker(pupil), newPupil.needsPicker(pupil)]).toEqual([true, false])
  expect(newPupil.needsTip(pupil)).toBe(true)
  newPupil.closeTip()
  expect(newPupil.needsTip(pupil)).toBe(false)
})

test('an older account gets the tip while its textbook is a guess, until the tip is closed', () => {
  const pupil = { userid: 7, createtime: NOW - 400 * DAY }
  expect([newPupil.needsTip(pupil), newPupil.needsTip(pupil, true), newPupil.needsPicker(pupil)]).toEqual([false, true, false])
  newPupil.closeTip()
  expect(newPupil.needsTip(pupil, true)).toBe(false)
})
