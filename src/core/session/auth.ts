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
  /** A session that only the browser's cookie tells of. Nothing of it is stored before the server has said whose it is. */
  private found = ''
  private recovery: Promise<UserRecord | null> | undefined
  private readyListeners = new Set<ReadyListener>()
  private clearedListeners = new Set<() => void>()

  constructor(private api: Pick<ApiClient, 'request'>, private storage: StorageService) {}

  /** Rises with every sign-in and sign-out: work that began under another number is out of date. */
  get revision(): number {
    return this.generation
  }

  /** Another window of the browser has signed somebody in or out: what this one shows belongs to a session that is gone. */
  get isSuperseded(): boolean {
    return useSessionStore().token !== this.storedToken
  }

  /** Who is signed in as the device knows it: before the app has started, too, and perhaps in another window. */
  get storedUser(): UserRecord | null {
    const user = this.storedToken && this.storage.getRaw('userInfo')
    return isUserRecord(user) ? user : null
  }

  private get storedToken(): string {
    return this.storage.getRaw<string>('token') ?? ''
  }

  getToken(): string {
    return this.storedToken || this.found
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
    const user = this.storedUser
    if (user) {
      this.lastUserid = user.userid
      session.ready(this.storedToken, user)
      return user
    }
    session.clear()
    return null
  }

  /** Restores the session at start and asks the server for the latest record; without an answer the stored one serves. */
  async initialize(): Promise<UserRecord | null> {
    const restored = this.restore()
    if (!restored) {
      // Versions until December 2026 left a token behind when they were closed too soon.
      if (this.storedToken) this.storage.remove('token')
      const recovered = await this.recover()
      // Another window has signed somebody in meanwhile.
      if (!recovered && this.isSuperseded) return this.initialize()
      return recovered ?? useSessionStore().userInfo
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

  /** The browser may have thrown away what this app stored, without anybody having signed out. Without an answer the session is looked for again later. */
  recover(): Promise<UserRecord | null> {
    const token = sessionCookie.read()
    if (!token || this.storedToken) return Promise.resolve(null)
    this.found = token
    return this.recovery ??= this.refresh().catch(() => null).finally(() => {
      this.found = ''
      this.recovery = undefined
    })
  }

  /** Another window has written. Where it has stored the session that is still looked for here, it may also end it. */
  heedOther(): void {
    if (this.storedToken) this.found = ''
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
    this.found = ''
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
    if (!this.recovery) this.loginRequired?.()
    throw new LoginRequiredError()
  }
}
