// Days are texts like "2026-03-05": they can be compared, kept and sent as they are.

export interface MonthCell { date: string, day: string, today: boolean }

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The day on the device's own clock. */
export const formatDate = (date: Date): string => `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`

export const today = (): string => formatDate(new Date())

/** So many days later, or earlier. */
export const daysFrom = (date: Date, days: number): Date => new Date(date.getFullYear(), date.getMonth(), date.getDate() + days)

/** A written day as a date, or null if there is no such day. */
export function parseDate(text = ''): Date | null {
  const [, year, month, day] = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(text) ?? []
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  return date.getMonth() + 1 === Number(month) && date.getDate() === Number(day) ? date : null
}

export function cellsFrom(first: Date, count: number, today: string): MonthCell[] {
  return Array.from({ length: count }, (_, index) => {
    const date = formatDate(daysFrom(first, index))
    return { date, day: date.slice(-2), today: date === today }
  })
}

/** One month as whole weeks, from Sunday to Saturday. `today` is written like the cells' dates. */
export function buildMonthCells(year: number, month: number, today: string): MonthCell[] {
  const lead = new Date(year, month - 1, 1).getDay()
  const count = 7 * Math.ceil((lead + new Date(year, month, 0).getDate()) / 7)
  return cellsFrom(new Date(year, month - 1, 1 - lead), count, today)
}

/** Whether the month that lies `offset` months away holds a day strictly between the bounds. */
export const monthOverlapsRange = (year: number, month: number, offset: number, min: string, max: string): boolean =>
  formatDate(new Date(year, month + offset, 0)) > min && formatDate(new Date(year, month - 1 + offset, 1)) < max
