/*
 * Follows readiness and the partner flag of the home page's audience while the session and the
 * entry store change in turn, each step building on the state that the one before left.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useDistributionStore } from '@/core/entry/distribution'
import { useMembershipStore } from '@/core/session/stores'
import { useHomeAudience } from './homeAudience'

beforeEach(() => setActivePinia(createPinia()))

test('what is known of a pupil holds while the entry is processed anew, but not for the next pupil', async () => {
  const entry = useDistributionStore()
  const { syncUser } = useMembershipStore()
  const { ready, isPartner } = effectScope().run(useHomeAudience)!
  const seen = async () => {
    await nextTick()
    return [ready.value, isPartner.value]
  }

  syncUser({ userid: 7, is_vip: true })
  entry.begin('', '')
  expect(await seen()).toEqual([false, true])
  entry.complete(null)
  expect(await seen()).toEqual([true, false])
  // Processing again doesn't make a known entry unknown: both values stay as complete(null)
  // settled them.
  entry.begin('', '')
  expect(await seen()).toEqual([true, false])

  // A guest's readiness follows the bootstrap status, not the entry.
  syncUser(null)
  entry.$reset()
  expect(await seen()).toEqual([false, true])
  syncUser({ userid: 8, is_vip: true })
  entry.begin('', '')
  expect(await seen()).toEqual([false, true])
})
