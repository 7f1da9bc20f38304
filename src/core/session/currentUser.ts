import { useMembershipStore, useSessionStore } from './stores'
import type { UserRecord } from './user'

/** Who is signed in; nobody until the app has started. Models ask for it themselves, and tests hand them another one. */
export const currentUser = (): UserRecord | null => useMembershipStore().effectiveUser

/** The same, but the stored session tells it before the app has started. */
export const expectedUser = (): UserRecord | null => currentUser() ?? useSessionStore().userInfo
