/*
 * Notes, reads and forgets homework dates under a clock that stands still unless a test moves it,
 * starting each time from empty storage.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { homeworkPlace } from './draft'
import { datesOf, forgetDate, noteDate } from './homeworkDates'

vi.mock('@/platform/database', async () => (await import('./testing')).databaseInMemory())

const NOW = 1_800_000_000_000
const HOUR = 60 * 60 * 1000
const place = (homework: number, member = 11) => homeworkPlace(7, homework, member)

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] })
  return () => void vi.useRealTimers()
})

test('each child\'s homework keeps its earliest date until the class has answered', () => {
  noteDate(place(1))
  noteDate(place(1), NOW + HOUR)
  noteDate(place(1), NOW - HOUR)
  noteDate(place(2))
  noteDate(place(1, 12))
  // Homework 1 was given NOW, an hour later and an hour earlier: the smallest wins. Ids are
  // compared as text, so '11' finds member 11.
  expect(datesOf(7, '11')).toEqual({ 1: (NOW - HOUR) / 1000, 2: NOW / 1000 })
  forgetDate(place(1))
  expect([datesOf(7, 11), datesOf(7, 12), datesOf(8, 11)]).toEqual([{ 2: NOW / 1000 }, { 1: NOW / 1000 }, {}])
})

test('a date from a clock that was ahead stays one that nobody can believe, whatever is added once the clock is right', () => {
  noteDate(place(1))
  vi.setSystemTime(NOW - 100 * HOUR)
  // The stored date is now 100 hours ahead, so it becomes 0, and no later date is smaller.
  noteDate(place(1))
  expect(datesOf(7, 11)).toEqual({ 1: 0 })
})
