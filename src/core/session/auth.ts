import { sessionCookie } from '@/platform/sessionCookie'
import type { ApiClient } from '../api/client'
import { ApiError, isSessionInvalid, LoginRequiredError } from '../api/errors'
import type { StorageService } from '../storage/service'
import { useSessionStore } from './stores'
import { isUserRecord, type UserRecord } from './user'

type ReadyListener = (user: UserRecord) => void

/** The only authority on who is signed in. */
export class AuthService {
  private generation = 0
  /** Who was signed in last, also when nobody is any more. */
  lastUserid: UserRecord['userid'] | undefined
  /** The last pupil left of their own accord: whoever comes next may go where they like. */
  hasSignedOut = false
  private loginRequired: (() => void) | null = null
  private isRecovering = false
  private readyListeners = new Set<ReadyListener>()
  private clearedListeners = new Set<() => void>()

  constructor(private api: Pick<ApiClient, 'request'>, private storage: StorageService) {}

  /** Rises with every sign-in and sign-out: work that began under another number is out of date. */
  get revision(): number {
    return this.generation
  }

  /** Another window of the browser has signed somebody in or out: what this one shows belongs to a session that is gone. */
  get isSuperseded(): boolean {
    return useSessionStore().token !== this.getToken()
  }

  getToken(): string {
    return this.storage.getRaw<string>('token') ?? ''
  }

  setLoginRequired(callback: () => void): void {
    this.loginRequired = callback
  }

  onUserReady(listener: ReadyListener): () => void {
    this.readyListeners.add(listener)
    return () => this.readyListeners.delete(listener)
  }

  onCleared(listener: () => void): () => void {
    this.clearedListeners.add(listener)
    return () => this.clearedListeners.delete(listener)
  }

  restore(): UserRecord | null {
    const session = useSessionStore()
    session.begin('restoring')
    const token = this.getToken()
    const user = this.storage.getRaw('userInfo')
    if (token && isUserRecord(user)) {
      this.lastUserid = user.userid
      session.ready(token, user)
      return user
    }
    session.clear()
    return null
  }

  /** Restores the session at start and asks the server for the latest record; without an answer the stored one serves. */
  async initialize(): Promise<UserRecord | null> {
    const restored = this.restore()
    if (!restored) {
      if (this.getToken()) this.logout()
      return this.recover()
    }
    const token = this.getToken()
    const revision = this.generation
    try {
      return await this.refresh()
    }
    catch (error) {
      if (this.generation !== revision) return useSessionStore().userInfo
      const stored = this.getToken()
      // Another window of the browser has signed somebody in meanwhile.
      if (stored && stored !== token) return this.initialize()
      if (error instanceof ApiError && isSessionInvalid(error.code)) {
        this.logout()
        return null
      }
      return stored ? this.saveUser(restored, token) : null
    }
  }

  /** The browser may have thrown away what this app stored, without anybody having signed out. */
  private async recover(): Promise<UserRecord | null> {
    const token = sessionCookie.read()
    if (!token) return null
    this.isRecovering = true
    this.storage.setRaw('token', token)
    try {
      return await this.refresh()
    }
    catch {
      // Without a network the next start tries again.
      if (this.getToken() === token) this.storage.remove('token')
      return useSessionStore().userInfo
    }
    finally {
      this.isRecovering = false
    }
  }

  async refresh(): Promise<UserRecord> {
    const revision = this.generation
    const token = this.getToken()
    const { data } = await this.api.request('/api/product/user/info/get', {}, { authRetries: 0 })
    if (this.generation !== revision || this.getToken() !== token) {
      // The answer may have brought the cookie of a session that has ended meanwhile.
      if (sessionCookie.read() === token) sessionCookie.drop()
      throw new Error('会话已变更')
    }
    if (!isUserRecord(data)) throw new Error('用户信息响应缺少 userid')
    return this.saveUser(data, token)
  }

  /** `revision` is the one under which the login began. */
  acceptLogin(user: unknown, revision = this.generation): UserRecord {
    if (revision !== this.generation) throw new Error('登录已取消，请重试')
    if (!isUserRecord(user) || !user.token) throw new Error('登录响应缺少用户或 token')
    this.generation++
    const saved = this.saveUser(user, user.token)
    // With this answer the server hands the browser the session's cookie.
    this.refresh().catch(() => {})
    return saved
  }

  saveUser(user: UserRecord, token: string): UserRecord {
    // The record first: with a full storage no token may stay behind without one.
    this.storage.setRaw('userInfo', user)
    this.storage.setRaw('token', token)
    this.lastUserid = user.userid
    this.hasSignedOut = false
    useSessionStore().ready(token, user)
    for (const listener of [...this.readyListeners]) listener(user)
    return user
  }

  /** The pupil wants to. */
  signOut(): void {
    this.logout()
    this.hasSignedOut = true
  }

  /** The session is over, whatever ended it. */
  logout(): void {
    this.generation++
    this.storage.remove('token')
    this.storage.remove('userInfo')
    sessionCookie.drop()
    useSessionStore().clear()
    for (const listener of [...this.clearedListeners]) listener()
  }

  /** Drops the token that a call was sent with, unless a newer session has taken its place. */
  clearToken(expected = ''): void {
    const stored = this.getToken()
    if (expected && stored && expected !== stored) return
    this.storage.remove('token')
    this.logout()
  }

  /** Signing in is always the pupil's own act: this opens the login page and fails the call that needed it. */
  async login(): Promise<never> {
    // An old cookie is no reason to send a guest to the login page.
    if (!this.isRecovering) this.loginRequired?.()
    throw new LoginRequiredError()
  }
}
