import { useMembershipStore, useSessionStore } from '@/core/session/stores'
import type { UserRecord } from '@/core/session/user'

/** Whose points a page shows. The stored session tells it before the app has started. */
export const currentPupil = (): UserRecord | null => useMembershipStore().effectiveUser ?? useSessionStore().userInfo
