import { storage } from '../services'
import { isRefusal } from './errors'

interface Attempt { key: string, at: number }

/** By which the server knows a repeated call. */
export const newKey = () => Date.now().toString(36) + Math.random().toString(36).slice(2)

/** Who asks for the same so much later wants to have it once more. */
const SAME_PURCHASE = 60 * 60 * 1000

const placeOf = (purchase: string) => `purchase:${purchase}`

function unansweredAttempt(purchase: string, sameFor: number): Attempt | null {
  const attempt = storage.getRaw<Attempt>(placeOf(purchase))
  return attempt && Date.now() - attempt.at < sameFor ? attempt : null
}

/** The purchase of a thing for points: whoever offers it, it is paid once. */
export const exchangeOf = (userid: number | string, goods: number | string) => `${userid}:goods:${goods}`

/** It may have been paid already: the next try will tell. */
export const isUnanswered = (purchase: string, sameFor = SAME_PURCHASE): boolean => !!unansweredAttempt(purchase, sameFor)

/**
 * For what costs something, or can be had only once. If the answer is lost, nobody knows whether the server has taken the points.
 * So the next try of the same `purchase` carries the same key, also after another start of the app: what was paid is answered, not paid again.
 * Nothing is repeated by itself, for nobody wants a purchase that is made days later.
 */
export async function payOnce<Answer>(purchase: string, send: (repeat_key: string) => Promise<Answer>, sameFor = SAME_PURCHASE): Promise<Answer> {
  const place = placeOf(purchase)
  const attempt = unansweredAttempt(purchase, sameFor) ?? { key: newKey(), at: Date.now() }
  storage.setRaw(place, attempt)
  try {
    const answer = await send(attempt.key)
    storage.remove(place)
    return answer
  }
  catch (error) {
    if (isRefusal(error)) storage.remove(place)
    throw error
  }
}
