import { auth, storage } from '../services'
import type { StorageService } from '../storage/service'

type Store = Pick<StorageService, 'getRaw' | 'setRaw' | 'getCache' | 'setMark'>

const placeOf = (key: string): string => {
  const pupil = auth.storedUser
  return pupil ? `${key}:${pupil.userid}` : key
}

/** For the pupil who is signed in: brothers and sisters share a phone, and what one was asked once, the others still have to be. */
export const pupilStore: Store = {
  getRaw: key => storage.getRaw(placeOf(key)),
  getCache: key => storage.getCache(placeOf(key)),
  setRaw: (key, value) => storage.setRaw(placeOf(key), value),
  setMark: (key, value, durationMs) => storage.setMark(placeOf(key), value, durationMs),
}

/** Whoever has chosen nothing yet takes over what stands there for nobody in particular, and has it as their own from then on. */
function adopt(key: string): void {
  const common = storage.getRaw(key)
  if (common === null || !auth.storedUser) return
  const own = pupilStore.getRaw(key)
  // Versions until December 2026 left it standing where somebody had taken it over.
  if (own !== null && JSON.stringify(own) !== JSON.stringify(common)) return
  // It goes to nobody else. Removed first, it leaves room on a full device.
  storage.remove(key)
  if (own === null) pupilStore.setRaw(key, common)
}

/** What pupils choose for themselves. A guest's choice goes over to them, and so does that of versions until December 2026, which had one for everybody. */
export const choices: Store = {
  ...pupilStore,
  getRaw(key) {
    adopt(key)
    return pupilStore.getRaw(key)
  },
  getCache(key) {
    adopt(key)
    return pupilStore.getCache(key)
  },
}
