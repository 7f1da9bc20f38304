import { storage } from '@/core/services'
import type { StorageService } from '@/core/storage/service'
import { isRefusal } from '@/core/api/errors'
import { newKey } from './outbox'

/**
 * For what costs something, or can be had only once. If the answer is lost, nobody knows whether the server has taken the points.
 * So the next try of the same `purchase` carries the same key, also after another start of the app: what was paid is answered, not paid again.
 * Nothing is repeated by itself, for nobody wants a purchase that is made days later.
 */
export async function payOnce<Answer>(
  purchase: string,
  send: (repeat_key: string) => Promise<Answer>,
  device: Pick<StorageService, 'getRaw' | 'setRaw' | 'remove'> = storage,
): Promise<Answer> {
  const place = `purchase:${purchase}`
  const key = device.getRaw<string>(place) ?? newKey()
  device.setRaw(place, key)
  try {
    const answer = await send(key)
    device.remove(place)
    return answer
  }
  catch (error) {
    if (isRefusal(error)) device.remove(place)
    throw error
  }
}
