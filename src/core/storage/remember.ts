import { onStorageOvertaken } from '@/platform/storage'
import { isFromElsewhere } from '../api/errors'
import { createSharedLoads } from '../api/sharedLoads'
import { isNoAnswer } from '../messageOf'
import { AWAY_PREFIX, type StorageService } from './service'
import { tryToKeep } from './tryToKeep'

type Store = Pick<StorageService, 'getCache' | 'setCache'>

const MONTH = 30 * 24 * 3_600_000

const share = createSharedLoads()

const WHOLE = ''
let lastNumber = 0
/** The number of whoever told the device last of an answer, or made it forget that: by key, and there by part. */
const latest = new Map<string, Map<string, number>>()

/** For whoever asks for an answer, or forgets one. Answers may overtake one another: `change` is called only if nobody with a later number has changed what is kept. */
function takeNumber(key: string, part = WHOLE): (change: () => void) => void {
  const mine = ++lastNumber
  return (change) => {
    const known = latest.get(key) ?? new Map<string, number>()
    const rivals = part === WHOLE ? [...known.values()] : [known.get(WHOLE), known.get(part)]
    if (rivals.some(other => other! > mine)) return
    latest.set(key, part === WHOLE ? new Map([[WHOLE, mine]]) : known.set(part, mine))
    change()
  }
}

onStorageOvertaken(key => takeNumber(key)(() => {}))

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
  const answer = await share(`${latest.get(key)?.get(WHOLE)}:${key}`, () => askAndKeep(storage, key, durationMs, load))
  // Everybody gets a copy to change at will, as from the device.
  return structuredClone(answer)
}

/** Asks each time. Only where no answer comes at all, the last one serves, for a month: children learn in cars and at their grandparents', too. */
export const askUnlessAway = <Answer>(storage: Store, key: string, load: () => Promise<Answer>): Promise<Answer> =>
  unlessAway(storage, key, () => loadForAway(storage, key, load))

/** The same for an answer that holds for a while. That while doesn't grow: with a network nobody gets an older answer than by `remember`. */
export const rememberForAway: typeof remember = (storage, key, durationMs, load, usable) =>
  unlessAway(storage, key, () => remember(storage, key, durationMs, () => loadForAway(storage, key, load), usable))

const loadForAway = <Answer>(storage: Store, key: string, load: () => Promise<Answer>): Promise<Answer> =>
  askAndKeep(storage, AWAY_PREFIX + key, MONTH, load)

async function askAndKeep<Answer>(storage: Store, key: string, durationMs: number, load: () => Promise<Answer>): Promise<Answer> {
  const ifNews = takeNumber(key)
  const fresh = await load()
  ifNews(() => tryToKeep(storage, key, fresh, durationMs))
  return fresh
}

const copies = new WeakSet<object>()
/** No answer came, and the last one serves. */
export const isCopy = (answer: object | null): boolean => !!answer && copies.has(answer)

async function unlessAway<Answer>(storage: Store, key: string, ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask()
  }
  catch (error) {
    const last = isNoAnswer(error) || isFromElsewhere(error) ? storage.getCache<Answer>(AWAY_PREFIX + key) : null
    if (last === null) throw error
    if (typeof last === 'object') copies.add(last!)
    return last
  }
}

/** Asks for a part of a list, and puts it into the list's one copy: so that is never older than what a page shows. */
export async function amendCopy<List, Part>(storage: Store, key: string, part: string, load: () => Promise<Part>, amend: (list: List, part: Part) => List): Promise<Part> {
  const place = AWAY_PREFIX + key
  const ifNews = takeNumber(place, part)
  const fresh = await load()
  const list = storage.getCache<List>(place)
  if (list !== null) ifNews(() => tryToKeep(storage, place, amend(list, fresh), MONTH))
  return fresh
}

/** Something has changed that the answer tells of, or the pupil begins anew. One that is on its way may not know it yet, and isn't kept either. */
export function forgetAnswer(storage: Pick<StorageService, 'remove'>, key: string): void {
  for (const place of [key, AWAY_PREFIX + key]) takeNumber(place)(() => storage.remove(place))
}
