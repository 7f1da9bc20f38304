import { createSharedLoads } from '../api/sharedLoads'
import type { StorageService } from './service'
import { tryToKeep } from './tryToKeep'

/** Answers that hold for a while: from the device, else by one request for everybody who asks meanwhile. What `load` refuses isn't kept. */
export function createMemory(storage: Pick<StorageService, 'getCache' | 'setCache'>) {
  const share = createSharedLoads()

  return async function remember<Answer>(key: string, durationMs: number, load: () => Promise<Answer>): Promise<Answer> {
    return storage.getCache<Answer>(key) ?? share(key, async () => {
      const answer = await load()
      tryToKeep(storage, key, answer, durationMs)
      return answer
    })
  }
}
