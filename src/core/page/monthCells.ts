export interface MonthCell { date: string, day: string, today: boolean }

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** One month as whole weeks, from Sunday to Saturday. `today` is written like the cells' dates. */
export function buildMonthCells(year: number, month: number, today: string): MonthCell[] {
  const lead = new Date(year, month - 1, 1).getDay()
  const count = 7 * Math.ceil((lead + new Date(year, month, 0).getDate()) / 7)
  return Array.from({ length: count }, (_, index) => {
    const cell = new Date(year, month - 1, 1 - lead + index)
    const day = twoDigits(cell.getDate())
    const date = `${cell.getFullYear()}-${twoDigits(cell.getMonth() + 1)}-${day}`
    return { date, day, today: date === today }
  })
}
