import { storage } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { tryToKeep } from '@/core/storage/tryToKeep'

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
  needsTip: ({ createtime }: UserRecord) => createdWithinDays(createtime, 7) && !storage.getRaw(TIP_CLOSED),
  closeTip: () => storage.setRaw(TIP_CLOSED, true),
  /** At most once in three days. */
  needsPicker({ createtime }: UserRecord): boolean {
    if (!createdWithinDays(createtime, 3) || storage.getCache(PICKER_OPENED)) return false
    tryToKeep(storage, PICKER_OPENED, true, 3 * DAY)
    return true
  },
}
