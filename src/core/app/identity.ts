/*
 * Keeps stores and entry handling in step with the session through callbacks that followIdentity
 * registers. A ready user is synced at each announcement, but the entry is processed only for a
 * token not announced yet. Clearing the session resets the account's data.
 */
import { useAppStore } from '../appStore'
import { entryProcessor } from '../entry'
import { useDistributionStore } from '../entry/distribution'
import { usePointsStore } from '../points/store'
import { auth, privacyGate } from '../services'
import { useMembershipStore, useUserStatusStore } from '../session/stores'

/** Keeps what depends on the signed-in user in step with the session. */
export function followIdentity(): void {
  let announced = ''

  auth.onUserReady((user) => {
    useMembershipStore().syncUser(user)
    const token = auth.getToken()
    if (token === announced) return
    announced = token
    // While the app starts, its first showing does this.
    const { bootstrapStatus, lastLaunchOptions, lastShowOptions } = useAppStore()
    if (bootstrapStatus === 'ready') void entryProcessor.onShow(lastLaunchOptions ?? lastShowOptions ?? {})
  })

  auth.onCleared(() => {
    // Without this, signing in again with the same token would be skipped as already announced.
    announced = ''
    useMembershipStore().$reset()
    useDistributionStore().$reset()
    usePointsStore().$reset()
    useUserStatusStore().$reset()
    entryProcessor.resetAccount()
  })

  privacyGate.onAuthorized(() => entryProcessor.reportDeferredAnalytics())
}
