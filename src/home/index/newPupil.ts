import { pupilStore } from '@/core/session/pupilStore'
import type { UserRecord } from '@/core/session/user'

const DAY = 86_400_000
const PICKER_OPENED = 'index_book_modal_popup'

export function createdWithinDays(createtime: unknown, days: number, now = Date.now()): boolean {
  const text = String(createtime ?? '')
  const created = /^\d+$/.test(text) ? Number(text) : new Date(text.replaceAll('-', '/')).getTime()
  const age = now - created
  return age >= 0 && age <= days * DAY
}

/** New pupils are led to the choice of their textbook by the open picker, at most once in three days. */
export const needsPicker = ({ createtime }: UserRecord): boolean => createdWithinDays(createtime, 3) && !pupilStore.getCache(PICKER_OPENED)

/** It stands there. */
export const notePicker = (): void => pupilStore.setMark(PICKER_OPENED, true, 3 * DAY)
