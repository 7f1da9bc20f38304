import type { Params } from './family.ts'
import { between, defineCollection } from './store.ts'
import type { World } from './world.ts'

const answers = defineCollection<{ at: number, data: unknown }>('repeatable-answers', ['at'])

/** The app gives up its own repetitions after a month, or two if it doubted its clock. */
const REMEMBERED = 62 * 24 * 60 * 60 * 1000

/** Longer than a weekend without a network. */
const LONGEST_WAIT = 7 * 24 * 60 * 60 * 1000

/**
 * When the pupil did what a call tells of, by this server's clock: work may wait for days until there is a network.
 * The device's clock may be wrong, so only the time between its two stamps counts.
 */
export function madeAt({ made_at, timestamp }: Params): number {
  const waited = 1000 * (Number(timestamp) - Number(made_at)) || 0
  // Nothing waits longer than it is remembered: the clock was put right in between, and the work is new.
  return Date.now() - (waited > REMEMBERED ? 0 : Math.min(LONGEST_WAIT, Math.max(0, waited)))
}

/** Answers a call that the app had to repeat as the first time, without doing again what it asks for. */
export function createRepeats(world: World) {
  const underWay = new Map<string, Promise<unknown>>()
  world.store.together(() => {
    for (const [key] of answers(world).entriesWhere({ at: between(0, Date.now() - REMEMBERED) })) answers(world).delete(key)
  })

  function remember(key: string, data: unknown): unknown {
    answers(world).put(key, { at: Date.now(), data })
    return data
  }

  return function once(key: string, handle: () => unknown): unknown {
    const known = answers(world).get(key)
    if (known) return known.data
    // The app may lose patience and ask again while the first call is still being answered.
    if (underWay.has(key)) return underWay.get(key)
    const data = handle()
    if (!(data instanceof Promise)) return remember(key, data)
    const answer = data.then(result => remember(key, result)).finally(() => underWay.delete(key))
    underWay.set(key, answer)
    return answer
  }
}
