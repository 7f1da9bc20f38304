import { daysFrom, formatDate, parseDate } from '@/core/page/calendar'

/** The day before the first contest. */
const BEFORE_ALL = '2025-05-27'
const DAYS_BACK = 20

/** Contests can be looked at that lie strictly between `min` and `max`. */
export function contestDateWindow(now: Date) {
  const min = formatDate(daysFrom(now, -DAYS_BACK))
  return { today: formatDate(now), min: min < BEFORE_ALL ? BEFORE_ALL : min, max: formatDate(daysFrom(now, 1)) }
}

export function isContestDate(text: string, { min, max }: { min: string, max: string }): boolean {
  const date = parseDate(text)
  return !!date && formatDate(date) === text && text > min && text < max
}
