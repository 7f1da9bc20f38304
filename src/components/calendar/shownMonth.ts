import { reactive } from 'vue'
import { monthOverlapsRange, parseDate } from '@/core/page/calendar'

/** The month that a calendar shows. It only turns to months that hold a day strictly between the bounds. */
export function useShownMonth(bounds: () => { min: string, max: string }) {
  const shown = reactive({ year: 0, month: 0 })

  /** Shows the month of the day, today's without one. */
  function showDay(date: string): void {
    const day = parseDate(date) ?? new Date()
    Object.assign(shown, { year: day.getFullYear(), month: day.getMonth() + 1 })
  }

  const canTurn = (offset: -1 | 1): boolean => monthOverlapsRange(shown.year, shown.month, offset, bounds().min, bounds().max)

  function turn(offset: -1 | 1): void {
    if (!canTurn(offset)) return
    const first = new Date(shown.year, shown.month - 1 + offset, 1)
    Object.assign(shown, { year: first.getFullYear(), month: first.getMonth() + 1 })
  }

  showDay('')
  return { shown, showDay, canTurn, turn }
}
