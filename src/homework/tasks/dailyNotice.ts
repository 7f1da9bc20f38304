import { formatDate, today } from '@/core/page/calendar'
import type { StorageService } from '@/core/storage/service'

const DAY = 24 * 60 * 60 * 1000

/** Whether to ask the user today to follow the account that tells of homework. Once asked, the rest of the day is quiet. */
export function isNoticeDue(storage: Pick<StorageService, 'getCache' | 'setMark'>, userid: number | string | undefined): boolean {
  const key = `homework_popup_time:${userid}`
  const last = storage.getCache<number>(key)
  if (last && formatDate(new Date(last)) === today()) return false
  storage.setMark(key, Date.now(), DAY)
  return true
}
