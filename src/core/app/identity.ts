import { auth } from '../services'
import { useMembershipStore, useUserStatusStore } from '../session/stores'
import { entryProcessor } from './entry'
import { useAppStore } from './store'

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
    announced = ''
    useMembershipStore().$reset()
    useUserStatusStore().$reset()
    entryProcessor.resetAccount()
  })
}
