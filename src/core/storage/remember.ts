import { createSharedLoads } from '../api/sharedLoads'
import { isNoAnswer } from '../messageOf'
import { AWAY_PREFIX, type StorageService } from './service'
import { tryToKeep } from './tryToKeep'

type Store = Pick<StorageService, 'getCache' | 'setCache'>

const MONTH = 30 * 24 * 3_600_000

const share = createSharedLoads()
/** How often each answer was forgotten. */
const turns = new Map<string, number>()
const turnOf = (key: string): number => turns.get(key) ?? 0

/** An answer that holds for a while: from the device, if what it kept is `usable`, else by one request for everybody who asks meanwhile. What `load` refuses isn't kept. */
export async function remember<Answer>(
  storage: Store,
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

/** Asks each time. Only where no answer comes at all, the last one serves, for a month: children learn in cars and at their grandparents', too. */
export const askUnlessAway = <Answer>(storage: Store, key: string, load: () => Promise<Answer>): Promise<Answer> =>
  unlessAway(storage, key, () => loadForAway(storage, key, load))

/** The same for an answer that holds for a while. That while doesn't grow: with a network nobody gets an older answer than by `remember`. */
export const rememberForAway: typeof remember = (storage, key, durationMs, load, usable) =>
  unlessAway(storage, key, () => remember(storage, key, durationMs, () => loadForAway(storage, key, load), usable))

async function loadForAway<Answer>(storage: Store, key: string, load: () => Promise<Answer>): Promise<Answer> {
  const fresh = await load()
  tryToKeep(storage, AWAY_PREFIX + key, fresh, MONTH)
  return fresh
}

async function unlessAway<Answer>(storage: Store, key: string, ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask()
  }
  catch (error) {
    const last = isNoAnswer(error) ? storage.getCache<Answer>(AWAY_PREFIX + key) : null
    if (last === null) throw error
    return last
  }
}

/** Something has changed that the answer tells of. One that is on its way may not know it yet, and isn't kept either. */
export function forgetAnswer(storage: Pick<StorageService, 'remove'>, key: string): void {
  turns.set(key, turnOf(key) + 1)
  storage.remove(key)
}
