import type { StorageService } from '@/core/storage/service'

const KEY = 'TWK_WORD_NINJA_GUIDE_COUNT'
const GUIDES = 3

/** The first three games on a device begin with a guide, but no page shows two. */
export function createGuides(storage: Pick<StorageService, 'getRaw' | 'setRaw'>) {
  let hasShown = false
  return {
    /** Number of the guide to begin with; 0 for none. */
    next(): number {
      if (hasShown) return 0
      const stored = storage.getRaw(KEY)
      const shown = Number.isInteger(stored) ? Math.max(0, stored as number) : 0
      return shown < GUIDES ? shown + 1 : 0
    },
    shown(guide: number): void {
      if (hasShown) return
      hasShown = true
      storage.setRaw(KEY, guide)
    },
  }
}
