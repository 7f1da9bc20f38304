import type { ApiClient } from '../api/client'
import type { StorageService } from '../storage/service'
import { tryToKeep } from '../storage/tryToKeep'

interface FollowState { is_subscribe?: unknown }

const MINUTE = 60_000

/** Whether the pupil's family follows the official account in the messaging app. */
export async function querySubscription(
  client: Pick<ApiClient, 'request'>,
  storage: Pick<StorageService, 'getCache' | 'setCache'>,
  unionid?: string,
): Promise<boolean> {
  if (!unionid) return false
  const key = `office-account-subscribe:${unionid}`
  const known = storage.getCache<FollowState>(key)
  if (known) return !!known.is_subscribe

  const { data } = await client.request('/api/product/subscribe/query', { unionid })
  if (!data) return false
  const following = !!data.is_subscribe
  // Who doesn't follow yet may do so at any moment.
  tryToKeep(storage, key, data, MINUTE * (following ? 30 + 30 * Math.random() : 1 + 4 * Math.random()))
  return following
}
