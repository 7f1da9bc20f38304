import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { QrLoginPoller, type QrLoginState } from './qrLoginPoller'

beforeEach(() => { vi.useFakeTimers() })

function scan({ code = {}, status = 'waiting' as string } = {}) {
  const state: QrLoginState = { status: 'idle', image: '', message: '' }
  const session = {
    revision: 1,
    acceptLogin: vi.fn((user: unknown) => {
      session.revision++
      return user as never
    }),
  }
  const answer = { login_status: status, userinfo: undefined as unknown }
  const login = {
    createQr: vi.fn(async () => ({ qrcode_image: 'picture', scene: 's1', ...code })),
    checkQr: vi.fn(async (_scene: string) => ({ ...answer }) as never),
  }
  const succeed = vi.fn(async () => {})
  const poller = new QrLoginPoller(state, login, session, succeed)
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  return { state, session, answer, login, succeed, poller, pass }
}

test.each([
  ['no lifetime', {}, 300],
  ['a long one', { ttl: 2000 }, 900],
  ['one as text', { ttl: '20' }, 20],
])('a code with %s expires in time and is not asked about any more', async (_, code, seconds) => {
  const { state, login, poller, pass } = scan({ code })
  poller.show()
  await pass(seconds - 1)
  expect(state).toEqual({ status: 'waiting', image: 'picture', message: '请使用微信扫码，并在微信中确认登录' })
  await pass(3)
  expect(state).toMatchObject({ status: 'expired', message: '二维码已过期，请刷新' })
  const asked = login.checkQr.mock.calls.length
  expect(asked).toBeLessThanOrEqual(seconds / 1.5 + 1)
  poller.hide()
  poller.show()
  await pass(10)
  expect(login.checkQr).toHaveBeenCalledTimes(asked)
})

test.each([0, 'soon', -5])('a lifetime of %s is a failure', async (ttl) => {
  const { state, poller, pass } = scan({ code: { ttl } })
  poller.show()
  await pass(0)
  expect(state).toEqual({ status: 'error', image: '', message: '二维码已过期，请刷新' })
})

test('asks only while somebody sees the code, and about the same one again', async () => {
  const { login, poller, pass } = scan()
  poller.show()
  await pass(3)
  const asked = login.checkQr.mock.calls.length
  poller.hide()
  await pass(60)
  expect(login.checkQr).toHaveBeenCalledTimes(asked)
  poller.show()
  await pass(0)
  expect(login.checkQr).toHaveBeenCalledTimes(asked + 1)
  expect(login.createQr).toHaveBeenCalledOnce()
})

test('a confirmed code signs in and goes on, even if answers are lost', async () => {
  const { state, answer, login, session, succeed, poller, pass } = scan()
  poller.show()
  login.checkQr.mockRejectedValueOnce({ errMsg: 'request:fail' })
  await pass(2)
  Object.assign(answer, { login_status: 'success', userinfo: { userid: 7, token: 't' } })
  await pass(2)
  expect(session.acceptLogin).toHaveBeenCalledExactlyOnceWith({ userid: 7, token: 't' }, 1)
  expect(succeed).toHaveBeenCalledOnce()
  expect(state).toMatchObject({ status: 'success', message: '登录成功，正在进入…' })
})

test('a confirmation that arrives after the page was hidden or another code was asked for is dropped', async () => {
  const { state, session, login, poller, pass } = scan()
  const late: ((answer: unknown) => void)[] = []
  login.checkQr.mockImplementation(() => new Promise<never>(resolve => late.push(resolve as never)))
  poller.show()
  await pass(0)
  poller.hide()
  poller.show()
  await pass(0)
  void poller.refresh()
  await pass(0)
  for (const answer of late.slice(0, 2)) answer({ login_status: 'success', userinfo: { userid: 7, token: 't' } })
  await pass(0)
  expect(session.acceptLogin).not.toHaveBeenCalled()
  expect(state.status).toBe('waiting')
})

test('a sign-out in the background does not leave a code that nobody asks about', async () => {
  const { session, login, poller, pass } = scan()
  poller.show()
  await pass(0)
  session.revision++
  poller.sessionChanged()
  await pass(3)
  expect(login.checkQr.mock.calls.length).toBeGreaterThan(2)
  expect(login.createQr).toHaveBeenCalledOnce()
})

test('a refusal ends the asking', async () => {
  const { state, login, poller, pass } = scan()
  login.checkQr.mockRejectedValue(new ApiError('参数错误', 400))
  poller.show()
  await pass(10)
  expect([state.status, state.message, login.checkQr.mock.calls.length]).toEqual(['error', '参数错误', 1])
})

test.each([
  ['success without a user', 'success', '登录响应缺少用户信息', 'error'],
  ['the server\'s expiry', 'timeout', '二维码已过期，请刷新', 'expired'],
])('%s ends the asking', async (_, status, message, shown) => {
  const { state, login, poller, pass } = scan({ status })
  poller.show()
  await pass(10)
  expect(state).toMatchObject({ status: shown, message })
  expect(login.checkQr).toHaveBeenCalledOnce()
})
