import { defineCollection, isDamage } from './store.ts'
import type { World } from './world.ts'

/** They stay for good: a damaged one can't be deleted, and would take back the call that was about to be answered. */
const answers = defineCollection<{ at: number, data: unknown }>('repeatable-answers', [], { mayMissRows: true })

class DamagedAnswers extends Error {}

function reach<Result>(work: () => Result): Result {
  try {
    return work()
  }
  catch (error) {
    throw isDamage(error) ? new DamagedAnswers('Remembered answers are damaged', { cause: error }) : error
  }
}

/** Answers a call that the app had to repeat as the first time, without doing again what it asks for. */
export function createRepeats(world: World) {
  const underWay = new Map<string, Promise<unknown>>()

  /** Where answers are damaged, all are forgotten: better a call is answered anew than no work is stored any more. */
  function together<Result>(work: () => Result): Result {
    try {
      return world.store.together(work)
    }
    catch (error) {
      if (!(error instanceof DamagedAnswers)) throw error
      answers(world).beginAnew()
      return world.store.together(work)
    }
  }

  function remember(key: string, data: unknown): unknown {
    reach(() => answers(world).put(key, { at: Date.now(), data }))
    return data
  }

  return (key: string, handle: () => unknown): unknown => together(() => {
    const known = reach(() => answers(world).get(key))
    if (known || underWay.has(key)) world.tell(`repeated ${key}`)
    if (known) return known.data
    // The app may lose patience and ask again while the first call is still being answered.
    if (underWay.has(key)) return underWay.get(key)
    const data = handle()
    if (!(data instanceof Promise)) return remember(key, data)
    const answer = data.then(result => together(() => remember(key, result))).finally(() => underWay.delete(key))
    underWay.set(key, answer)
    return answer
  })
}
