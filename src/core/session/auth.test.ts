import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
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
  setActivePinia(createPinia())
  request.mockReset()
  storage = new StorageService()
  auth = new AuthService({ request }, storage)
})

function signedIn(): void {
  storage.setRaw('token', 'secret')
  storage.setRaw('userInfo', user)
}

test('without network the app starts with the stored record and tells it once', async () => {
  signedIn()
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
  storage.setRaw('token', 'secret')
  expect(await auth.initialize()).toBeNull()
  expect(auth.getToken()).toBe('')
  storage.setRaw('userInfo', user)
  expect(await auth.initialize()).toBeNull()
  expect(storage.getRaw('userInfo')).toEqual(user)
})

test('an answer for an earlier user is dropped', async () => {
  signedIn()
  request.mockImplementationOnce(async () => {
    auth.acceptLogin({ userid: 8, token: 'other' })
    return { data: user }
  }).mockResolvedValue({ data: { userid: 8 } })
  expect(await auth.initialize()).toMatchObject({ userid: 8 })
  expect(auth.getToken()).toBe('other')
})

test('a login that began before a sign-out is refused', () => {
  const { revision } = auth
  auth.logout()
  expect(() => auth.acceptLogin({ userid: 7, token: 'late' }, revision)).toThrow('登录已取消，请重试')
  expect(() => auth.acceptLogin({ userid: 7 })).toThrow('登录响应缺少用户或 token')
})

test('the next user has none of the previous one\'s fields', () => {
  auth.acceptLogin({ userid: 7, token: 'a', is_vip: true })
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
    storage.setRaw('userInfo', newer)
    storage.setRaw('token', 'newer')
    return answer()
  }).mockResolvedValue({ data: newer })
  expect(await auth.initialize()).toEqual(newer)
  expect(auth.isSuperseded).toBe(false)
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
