import { defineStore } from 'pinia'
import { messageOf } from '../messageOf'
import type { UserRecord } from './user'

type SessionStatus = 'idle' | 'restoring' | 'ready' | 'error'

/** Mirrors the stored session for the screens. */
export const useSessionStore = defineStore('session', {
  state: () => ({ status: 'idle' as SessionStatus, token: '', userInfo: null as UserRecord | null, error: '' }),
  actions: {
    begin(status: SessionStatus) {
      this.status = status
      this.error = ''
    },
    ready(token: string, user: UserRecord) {
      this.status = 'ready'
      this.token = token
      this.userInfo = user
    },
    clear() {
      this.$reset()
    },
    fail(error: unknown) {
      this.status = 'error'
      this.error = messageOf(error)
    },
  },
})

/** The record that screens read as the current user. */
export const useMembershipStore = defineStore('membership', {
  state: () => ({ serverUser: null as UserRecord | null }),
  getters: {
    effectiveUser: (state): UserRecord | null => state.serverUser && { ...state.serverUser },
  },
  actions: {
    syncUser(user: UserRecord | null) {
      this.serverUser = user && { ...user }
    },
  },
})

export const useUserStatusStore = defineStore('user-status', {
  state: () => ({ isInsider: false }),
  actions: {
    setInsider(flag: boolean) {
      this.isInsider = flag
    },
  },
})
