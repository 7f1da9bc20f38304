/*
 * Checks the calendar's arithmetic at its edges: whole weeks, strict bounds and days that don't
 * exist.
 */
import { expect, test } from 'vitest'
import { buildMonthCells, monthOverlapsRange, parseDate } from './calendar'

// May 2026 begins on a Friday: 5 leading days and 31 of its own make 36, rounded up to 6 weeks or
// 42 cells.
test.each([
  [2026, 2, 28, '2026-02-01', '2026-02-28'],
  [2026, 5, 42, '2026-04-26', '2026-06-06'],
  [2025, 12, 35, '2025-11-30', '2026-01-03'],
])('%i-%i is shown in whole weeks', (year, month, count, first, last) => {
  const cells = buildMonthCells(year, month, '')
  expect([cells.length, cells[0]!.date, cells.at(-1)!.date]).toEqual([count, first, last])
})

test('exactly one day is today', () => {
  expect(buildMonthCells(2026, 3, '2026-03-05').filter(cell => cell.today)).toEqual([{ date: '2026-03-05', day: '05', today: true }])
})

// Bounds are exclusive: December's last day, 2025-12-31, lies after 2025-12-30 but not after
// itself.
test.each<[offset: number, min: string, max: string, expected: boolean]>([
  [-1, '2025-12-30', '2026-02-01', true],
  [-1, '2025-12-31', '2026-02-01', false],
  [1, '2025-01-01', '2026-02-02', true],
  [1, '2025-01-01', '2026-02-01', false],
])('from January, %i month leads to a day between %s and %s: %s', (offset, min, max, expected) => {
  expect(monthOverlapsRange(2026, 1, offset, min, max)).toBe(expected)
})

// Date rolls 2026-02-30 over into March, so the month no longer matches. Text without the pattern
// gives NaN, which equals nothing.
test.each(['', 'yesterday', '2026-02-30', '2026-13-01'])('"%s" is no day', (text) => {
  expect(parseDate(text)).toBeNull()
})
