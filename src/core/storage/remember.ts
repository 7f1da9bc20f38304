import { createSharedLoads } from '../api/sharedLoads'
import type { StorageService } from './service'
import { tryToKeep } from './tryToKeep'

const share = createSharedLoads()

/** An answer that holds for a while: from the device, if what it kept is `usable`, else by one request for everybody who asks meanwhile. What `load` refuses isn't kept. */
export async function remember<Answer>(
  storage: Pick<StorageService, 'getCache' | 'setCache'>,
  key: string,
  durationMs: number,
  load: () => Promise<Answer>,
  usable: (kept: Answer) => boolean = () => true,
): Promise<Answer> {
  const kept = storage.getCache<Answer>(key)
  if (kept !== null && usable(kept)) return kept
  const answer = await share(key, async () => {
    const fresh = await load()
    tryToKeep(storage, key, fresh, durationMs)
    return fresh
  })
  // Everybody gets a copy to change at will, as from the device.
  return structuredClone(answer)
}
