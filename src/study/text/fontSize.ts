import type { StorageService } from '@/core/storage/service'

type Storage = Pick<StorageService, 'getRaw' | 'setRaw'>

const KEY = 'read_fontsize_type'

/** A choice from 1 to 3 that the device remembers; 1 when it has none. */
export const storedChoice = (storage: Storage, key: string): number => Math.min(3, Math.max(1, Math.trunc(Number(storage.getRaw(key))) || 1))

/** How large the text stands, from 1 to 3: chosen once for listening, reading and reciting. */
export function createFontSize(state: { font: number }, storage: Storage) {
  return {
    restore(): void {
      state.font = storedChoice(storage, KEY)
    },
    choose(size: number): void {
      if (![1, 2, 3].includes(size)) return
      state.font = size
      storage.setRaw(KEY, size)
    },
  }
}
