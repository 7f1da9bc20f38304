import { createSharedLoads } from '../api/sharedLoads'
import type { StorageService } from './service'
import { tryToKeep } from './tryToKeep'

const share = createSharedLoads()
/** How often each answer was forgotten. */
const turns = new Map<string, number>()
const turnOf = (key: string): number => turns.get(key) ?? 0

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
  const turn = turnOf(key)
  const answer = await share(`${turn}:${key}`, async () => {
    const fresh = await load()
    if (turn === turnOf(key)) tryToKeep(storage, key, fresh, durationMs)
    return fresh
  })
  // Everybody gets a copy to change at will, as from the device.
  return structuredClone(answer)
}

/** Something has changed that the answer tells of. One that is on its way may not know it yet, and isn't kept either. */
export function forgetAnswer(storage: Pick<StorageService, 'remove'>, key: string): void {
  turns.set(key, turnOf(key) + 1)
  storage.remove(key)
}
