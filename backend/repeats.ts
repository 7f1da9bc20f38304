import { between, defineCollection } from './store.ts'
import { REMEMBERED } from './workDates.ts'
import type { World } from './world.ts'

const answers = defineCollection<{ at: number, data: unknown }>('repeatable-answers', ['at'])

/** Answers a call that the app had to repeat as the first time, without doing again what it asks for. */
export function createRepeats(world: World) {
  const underWay = new Map<string, Promise<unknown>>()

  function remember(key: string, data: unknown): unknown {
    // More than come in, so that what has piled up goes, too.
    answers(world).deleteSome({ at: between(0, Date.now() - REMEMBERED) }, 100)
    answers(world).put(key, { at: Date.now(), data })
    return data
  }

  return function once(key: string, handle: () => unknown): unknown {
    const known = answers(world).get(key)
    if (known || underWay.has(key)) world.tell(`repeated ${key}`)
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
