/*
 * Checks how AuthService keeps three places in step: the stored token and record, the browser's
 * session cookie and the session store. `request` stands in for the server, and each test sets its
 * answer. Several answers change storage or sign somebody in before they return, which plays
 * another window or a login acting while a call is under way. The service compares its revision
 * and token before and after the call to notice this.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { sessionCookie } from '@/platform/sessionCookie'
import { ApiError, LoginRequiredError } from '../api/errors'
import { StorageService } from '../storage/service'
import { AuthService } from './auth'
import { useSessionStore } from './stores'

const user = { userid: 7, nickname: '小明' }
const request = vi.fn()
let storage: StorageService
let auth: AuthService

beforeEach(() => {
  localStorage.clear()
  sessionCookie.drop()
  setActivePinia(createPinia())
  request.mockReset()
  storage = new StorageService()
  auth = new AuthService({ request }, storage)
})

/**
 * Writes to storage behind the service's back, as if left by an earlier run; the session store
 * learns of it when `initialize` restores it.
 */
function signedIn(): void {
  storage.setRaw('token', 'secret')
  storage.setRaw('userInfo', user)
}

test('without network the app starts with the stored record and tells it once', async () => {
  signedIn()
  // Not an ApiError, so it says nothing about the session and the stored record is saved again.
  // That save tells the listeners; restoring does not, hence exactly one call.
  request.mockRejectedValue({ errMsg: 'request:fail' })
  const ready = vi.fn()
  auth.onUserReady(ready)
  expect(await auth.initialize()).toEqual(user)
  expect(ready).toHaveBeenCalledExactlyOnceWith(user)
  expect(useSessionStore()).toMatchObject({ status: 'ready', token: 'secret', userInfo: user })
})

test('a refused session is signed out at start', async () => {
  signedIn()
  request.mockRejectedValue(new ApiError('过期', 601))
  expect(await auth.initialize()).toBeNull()
  expect([auth.getToken(), storage.getRaw('userInfo'), useSessionStore().userInfo]).toEqual(['', null, null])
})

test('a token without a record is signed out, a record without a token ignored', async () => {
  // `storedUser` needs both parts. The lone token is removed, while a lone record stays in storage
  // but counts for nobody.
  storage.setRaw('token', 'secret')
  expect(await auth.initialize()).toBeNull()
  expect(auth.getToken()).toBe('')
  storage.setRaw('userInfo', user)
  expect(await auth.initialize()).toBeNull()
  expect(storage.getRaw('userInfo')).toEqual(user)
})

test('a session that only the cookie tells of is stored once the server has said whose it is, and lost answers don\'t end it', async () => {
  document.cookie = 'voxbell_session=secret; path=/'
  // What earlier versions left when they were closed too soon.
  storage.setRaw('token', 'secret')
  // An answer that never comes keeps the recovery open, so the cookie's token is in use while
  // storage and session store are both still empty.
  request.mockReturnValueOnce(new Promise(() => {}))
  void auth.initialize()
  expect([auth.getToken(), auth.isSuperseded, localStorage.length]).toEqual(['secret', false, 0])

  // A second service plays the next start of the app, since the first one is still waiting for its
  // answer.
  const later = new AuthService({ request }, new StorageService())
  request.mockRejectedValueOnce({ errMsg: 'request:fail' })
  // The failed call forgets the found token but keeps the cookie, so `recover` can try it again
  // below.
  expect([await later.initialize(), later.getToken(), sessionCookie.read()]).toEqual([null, '', 'secret'])
  request.mockResolvedValue({ data: user })
  expect([await later.recover(), later.storedUser]).toEqual([user, user])
})

test('a session that another window found here, too, and ended meanwhile stays ended', async () => {
  document.cookie = 'voxbell_session=secret; path=/'
  request.mockImplementationOnce(async () => {
    signedIn()
    // Storage holds the token at this moment, so the service lets go of its own copy. Once the
    // token is removed none is left, and the answer no longer fits the one it was asked with.
    auth.heedOther()
    storage.remove('token')
    return { data: user }
  })
  expect([await auth.initialize(), auth.getToken(), sessionCookie.read()]).toEqual([null, '', ''])
})

test('an answer for an earlier user is dropped', async () => {
  signedIn()
  request.mockImplementationOnce(async () => {
    // Raises the revision during the first call, so that answer for user 7 is refused. The refresh
    // started by this login gets the second answer, for user 8.
    auth.acceptLogin({ userid: 8, token: 'other' })
    return { data: user }
  }).mockResolvedValue({ data: { userid: 8 } })
  expect(await auth.initialize()).toMatchObject({ userid: 8 })
  expect(auth.getToken()).toBe('other')
})

test('a login that began before a sign-out is refused', () => {
  // Read before the sign-out, which raises the number; the login then arrives with the old one.
  const { revision } = auth
  auth.logout()
  expect(() => auth.acceptLogin({ userid: 7, token: 'late' }, revision)).toThrow('登录已取消，请重试')
  // Without a revision the current one is taken, so this call gets as far as the check for a
  // token.
  expect(() => auth.acceptLogin({ userid: 7 })).toThrow('登录响应缺少用户或 token')
})

test('the next user has none of the previous one\'s fields', () => {
  auth.acceptLogin({ userid: 7, token: 'a', is_vip: true })
  // The record is replaced, not merged, so `is_vip` is gone. `request` has no answer here; the
  // refresh behind each login fails and is swallowed.
  auth.acceptLogin({ userid: 8, token: 'b' })
  expect(useSessionStore().userInfo).toEqual({ userid: 8, token: 'b' })
})

test.each([
  ['refuses', () => Promise.reject(new ApiError('过期', 601))],
  ['knows', () => Promise.resolve({ data: user })],
])('a server that %s the old session leaves one alone that another window began', async (_, answer) => {
  signedIn()
  const newer = { userid: 8 }
  request.mockImplementationOnce(() => {
    // Both answers end in an error inside `initialize`, which compares tokens before it looks at
    // the error code. 'newer' is not 'secret', so it starts over with user 8 instead of signing
    // out.
    storage.setRaw('userInfo', newer)
    storage.setRaw('token', 'newer')
    return answer()
  }).mockResolvedValue({ data: newer })
  expect(await auth.initialize()).toEqual(newer)
  expect(auth.isSuperseded).toBe(false)
  // The session store still holds 'newer', and this difference is what `isSuperseded` reports.
  storage.setRaw('token', 'newest')
  expect(auth.isSuperseded).toBe(true)
})

test('clearing an old token leaves a newer session alone', () => {
  signedIn()
  auth.clearToken('older')
  expect(auth.getToken()).toBe('secret')
  auth.clearToken('secret')
  expect(auth.getToken()).toBe('')
})

test('needing a login asks for the login page and fails the call', async () => {
  const open = vi.fn()
  auth.setLoginRequired(open)
  await expect(auth.login()).rejects.toBeInstanceOf(LoginRequiredError)
  expect(open).toHaveBeenCalledOnce()
})
