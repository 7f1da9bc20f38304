import { storage } from '@/core/services'
import { onStorageChanged } from '@/platform/storage'
import { HAND_IN_HOMEWORK } from './paths'
import { arrivals, countArrival } from './useArrivals'

const PREFIX = 'handed_in:'
const A_MONTH = 30 * 24 * 60 * 60 * 1000

/** Which homework the class has got from this device, in whatever window: its pages don't ask for it again. Named by its `homeworkPlace`. */
export const handedIn = {
  add: (place: string): void => storage.setMark(PREFIX + place, true, A_MONTH),
  /** Whoever computes with it hears of changes. */
  has(place: string): boolean {
    void arrivals[HAND_IN_HOMEWORK]
    return !!storage.getCache(PREFIX + place)
  },
  remove: (place: string): void => storage.remove(PREFIX + place),
}

onStorageChanged(key => key.startsWith(PREFIX) && countArrival(HAND_IN_HOMEWORK))
