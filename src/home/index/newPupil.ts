import { pupilStore } from '@/core/session/pupilStore'
import type { UserRecord } from '@/core/session/user'

const DAY = 86_400_000
const TIP_CLOSED = 'close_switch_tips'
const PICKER_OPENED = 'index_book_modal_popup'

export function createdWithinDays(createtime: unknown, days: number, now = Date.now()): boolean {
  const text = String(createtime ?? '')
  const created = /^\d+$/.test(text) ? Number(text) : new Date(text.replaceAll('-', '/')).getTime()
  const age = now - created
  return age >= 0 && age <= days * DAY
}

/** New pupils are led to the choice of their textbook: at first by the open picker, then by a tip. */
export const newPupil = {
  /** Others get the tip, too, where their textbook is only a guess, such as on a second device. */
  needsTip: ({ createtime }: UserRecord, isGuess = false) => (isGuess || createdWithinDays(createtime, 7)) && !pupilStore.getRaw(TIP_CLOSED),
  closeTip: () => pupilStore.setRaw(TIP_CLOSED, true),
  /** At most once in three days. */
  needsPicker({ createtime }: UserRecord): boolean {
    if (!createdWithinDays(createtime, 3) || pupilStore.getCache(PICKER_OPENED)) return false
    pupilStore.setMark(PICKER_OPENED, true, 3 * DAY)
    return true
  },
}
