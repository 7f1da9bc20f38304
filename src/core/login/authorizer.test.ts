/*
 * Checks how LoginAuthorizer ends its wait: by a code, a refusal, a missing provider, a timeout or
 * a return from another app without a code. The factory below hands it fake platform calls and two
 * sets of listeners, through which `raise` plays the app being hidden and shown. Fake timers let
 * minutes pass at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CancelToken } from '../step/cancelToken'
import { LoginAuthorizer } from './authorizer'

beforeEach(() => { vi.useFakeTimers() })

/**
 * Never settles, so only a timeout can end a wait for it.
 */
const never = () => new Promise<never>(() => {})

function authorizer(platform = {}, android = true) {
  const app = { hide: new Set<() => void>(), show: new Set<() => void>() }
  const on = (set: Set<() => void>) => (listener: () => void) => {
    set.add(listener)
    // Hands back the function that unsubscribes, which lets `listening` show whether the
    // authorizer cleaned up.
    return () => set.delete(listener)
  }
  const parts = {
    platform: { loginProviders: async () => [{ id: 'weixin' }], authorize: async () => ({ code: 'once' }), ...platform },
    onHide: on(app.hide),
    onShow: on(app.show),
    isAndroid: () => android,
  }
  const raise = (name: 'hide' | 'show') => app[name].forEach(listener => listener())
  const listening = () => app.hide.size + app.show.size
  return { service: new LoginAuthorizer(parts), raise, listening }
}

/** The outcome as a text, so that a rejection never goes unhandled while the clock runs. */
const outcome = (promise: Promise<string>) => promise.then(code => `code ${code}`, error => error.message ?? error.errMsg)

test.each([
  ['weixin', '当前安装包未配置微信登录，请检查登录模块'],
  ['huawei', '当前安装包未配置华为登录，请检查登录模块和 Client ID'],
  ['apple', '当前安装包未配置 Apple 登录'],
] as const)('a package without %s says so', async (provider, message) => {
  const { service } = authorizer({ loginProviders: async () => [{ id: 'other' }] })
  expect(await outcome(service.authorize(provider, CancelToken()))).toBe(message)
})

// The third column is the time in milliseconds after which the wait must end: 8 seconds for the
// list of providers, 90 for the code.
test.each([
  ['a code', {}, 0, 'code once'],
  ['an answer without a code', { authorize: async () => ({}) }, 0, '授权未返回登录凭证，请检查应用配置'],
  ['a refusal', { authorize: () => Promise.reject({ errMsg: '被拒绝' }) }, 0, '被拒绝'],
  ['a provider list that never comes', { loginProviders: never }, 8_000, '登录授权超时，请重试'],
  ['a code that never comes', { authorize: never }, 90_000, '登录授权超时，请重试'],
])('%s ends the wait', async (_, platform, time, expected) => {
  const { service, listening } = authorizer(platform)
  const ended = vi.fn()
  const result = outcome(service.authorize('weixin', CancelToken()))
  void result.then(ended)
  if (time) {
    // One millisecond before the limit the wait must still be open, which pins the limit from both
    // sides.
    await vi.advanceTimersByTimeAsync(time - 1)
    expect(ended).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
  }
  expect(await result).toBe(expected)
  // However the wait ended, no listener may remain, or they would pile up with each login.
  expect(listening()).toBe(0)
})

test.each([
  ['on Android a return without a code is a cancellation', true, 1_500, '微信登录已取消，请重试'],
  ['elsewhere the wait begins anew with the return', false, 90_000, '登录授权超时，请重试'],
])('the other app leaves all the time to write a name; %s, unless the code follows closely', async (_, android, patience, expected) => {
  // Replaced by the resolver once authorize is called, so that the test can deliver the code when
  // it likes.
  let give = (_: { code: string }) => {}
  const authorize = () => new Promise<{ code: string }>((resolve) => { give = resolve })
  const visitTwice = async () => {
    const { service, raise } = authorizer({ authorize }, android)
    const result = outcome(service.authorize('weixin', CancelToken()))
    // Lets the pending promises run, so that the authorizer gets past the list of providers and
    // asks for the code.
    await vi.advanceTimersByTimeAsync(0)
    // Nobody has left yet.
    raise('show')
    // Longer than Android's 1,500 ms, which shows that a return without a departure starts no
    // countdown.
    await vi.advanceTimersByTimeAsync(2_000)
    // Five minutes away exceed the 90 seconds, so time in the other app must not count. The second
    // round shows that leaving again calls off the countdown of the first return.
    for (const _ of ['first', 'second']) {
      raise('hide')
      await vi.advanceTimersByTimeAsync(5 * 60_000)
      raise('show')
      await vi.advanceTimersByTimeAsync(patience - 1)
    }
    // Wrapped in an object, because an async function would wait for a bare promise, and this one
    // is still open.
    return { result }
  }

  const late = await visitTwice()
  // The last millisecond of patience after the second return.
  await vi.advanceTimersByTimeAsync(1)
  expect(await late.result).toBe(expected)
  const close = await visitTwice()
  // Comes one millisecond before patience runs out and must still win.
  give({ code: 'late' })
  expect(await close.result).toBe('code late')
})
