import type { StorageService } from './service'

/** Keeps a value for a while. On a full device it is only missing later: what has arrived counts all the same. */
export function tryToKeep(storage: Pick<StorageService, 'setCache'>, key: string, value: unknown, durationMs: number): void {
  try {
    storage.setCache(key, value, durationMs)
  }
  catch (error) {
    console.warn(`${key} was not stored`, error)
  }
}
