/*
 * Drives AppRouter with an adapter that writes each platform call into `moves` as text and passes
 * its callbacks to `answer`, so a test decides how and when a move ends. `openPages` plays the
 * page stack, which the router reads to judge whether a repeated move is a double tap. Tests swap
 * `answer` or `openPages` midway, and `beforeEach` builds everything anew, since locks live in the
 * router instance. The last two tests check recoverMissingPage and the address helpers that feed
 * the router.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { MoveCallbacks } from '@/platform/pages'
import { recoverMissingPage } from './recover'
import { AppRouter, type PageMove } from './router'
import { appendQuery, decodeQuery, resolveRoute } from './url'

const RANK = '/pkgReading/pages/rank/index'
const USER = '/pages/user/index'

let moves: string[]
let openPages: string[]
let answer: (callbacks: MoveCallbacks) => void
let router: AppRouter

/**
 * Calls `complete` after `success`: the router settles a successful move in `complete`, so without
 * that call the promise would stay open and the queue would stand still.
 */
const success = ({ success, complete }: MoveCallbacks) => {
  success?.({ errMsg: 'ok' })
  complete?.({ errMsg: 'ok' })
}
const failure = ({ fail, complete }: MoveCallbacks) => {
  fail?.({ errMsg: 'no' })
  complete?.({ errMsg: 'no' })
}

beforeEach(() => {
  // Must come before the router is built: the constructor keeps a reference to Date.now, and one
  // taken earlier would go on reading the real clock.
  vi.useFakeTimers({ now: 0 })
  moves = []
  openPages = ['home', 'list']
  answer = success
  const operation = (name: string) => ({ url, delta, ...callbacks }: { url?: string, delta?: number } & MoveCallbacks = {}) => {
    moves.push(`${name} ${url ?? delta}`)
    answer(callbacks)
  }
  router = new AppRouter({
    adapter: { navigateTo: operation('navigateTo'), redirectTo: operation('redirectTo'), reLaunch: operation('reLaunch'), switchTab: operation('switchTab'), navigateBack: operation('navigateBack'), getPages: () => openPages },
  })
})

test('two equal moves open one page, whatever their type, until 1.2 seconds have passed', async () => {
  const callback = vi.fn()
  // The adapter answers synchronously, so the first move is already over when the second is asked
  // for. What stops the second is the cooldown, whose key holds the address but not the type.
  const [first, second] = await Promise.all([router.navigate('navigateTo', { url: RANK }), router.navigate('redirectTo', { url: RANK, complete: callback })])
  expect([first.status, second.status]).toEqual(['success', 'deduplicated'])
  expect(callback).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1300)
  expect((await router.navigate('navigateTo', { url: RANK })).status).toBe('success')
  expect(moves).toHaveLength(2)
})

test.each([['by going back', ['home']], ['for another tab', ['home', 'mine']]])('a page that was left %s may be opened again at once', async (_, pages) => {
  await router.navigate('navigateTo', { url: RANK })
  // The lock remembers 'list', the top page when the first move ended. Neither new stack contains
  // it, so the lock lapses though no time has passed.
  openPages = pages
  expect((await router.navigate('navigateTo', { url: RANK })).status).toBe('success')
})

test('a failed move may be asked again at once, and a thrown one counts as failed', async () => {
  answer = failure
  expect(await router.navigate('navigateTo', { url: RANK })).toEqual({ status: 'failed', url: RANK, error: { errMsg: 'no' } })
  // Throws out of the adapter call itself, so no callback runs and the router has to catch it.
  answer = () => { throw new Error('broken') }
  expect((await router.navigate('navigateTo', { url: RANK })).error).toEqual(new Error('broken'))
  answer = success
  expect((await router.navigate('navigateTo', { url: RANK })).status).toBe('success')
})

test.each<[PageMove, string, Record<string, unknown>, string]>([
  ['navigateTo', USER, {}, `switchTab ${USER}`],
  ['redirectTo', USER, {}, `reLaunch ${USER}`],
  ['switchTab', '/pages/index/index', { a: 1 }, 'reLaunch /pages/index/index?a=1'],
  ['switchTab', RANK, {}, `navigateTo ${RANK}`],
  ['redirectTo', 'pages/rank/index', { id: null }, `redirectTo ${RANK}`],
])('%s to %s with %o becomes %s', async (type, url, params, expected) => {
  await router.navigate(type, { url, params })
  expect(moves).toEqual([expected])
})

test('moves run one at a time, in the order of the calls', async () => {
  const waiting: MoveCallbacks[] = []
  // Keeps the callbacks instead of calling them, which leaves a move under way until the test
  // answers it.
  answer = callbacks => waiting.push(callbacks)
  void router.navigate('navigateTo', { url: RANK })
  const second = router.navigate('navigateTo', { url: '/pkgReading/pages/list/index' })
  await vi.advanceTimersByTimeAsync(0)
  expect(moves).toHaveLength(1)
  success(waiting[0]!)
  // Lets the promise callbacks run: the queue starts its next move in a `then`, not inside the
  // platform's `complete`.
  await vi.advanceTimersByTimeAsync(0)
  expect(moves).toHaveLength(2)
  success(waiting[1]!)
  expect((await second).status).toBe('success')
})

test('going back takes whole steps, and leads home from the last page', async () => {
  // Truncating and clamping give -3 → 1 and 2.9 → 2, so the next two calls share the key for two
  // steps and one is dropped.
  await router.back(-3)
  const [, twice] = await Promise.all([router.back(2.9), router.back(2)])
  expect(twice).toEqual({ status: 'deduplicated', url: 'back:2' })
  // Another page stands there by now.
  await router.back(2)
  openPages = ['home']
  await router.back()
  expect(moves).toEqual(['navigateBack 1', 'navigateBack 2', 'navigateBack 2', 'switchTab /pages/index/index'])
})

test('a refusal of the guard reaches the caller and locks nothing', async () => {
  const error = new Error('请先登录')
  router.setGuard((_, url) => ({ status: 'failed', url, error }))
  const fail = vi.fn()
  expect(await router.navigate('navigateTo', { url: RANK, fail })).toMatchObject({ status: 'failed', error })
  expect(fail).toHaveBeenCalledWith(error)
  // The type is checked before the guard is asked, and `navigate` is not an async function, so
  // this is a plain throw rather than a rejected promise.
  expect(() => router.navigate('open' as PageMove, { url: RANK })).toThrow('未知的跳转类型')
})

test('missing pages lead to their new place or home, with their query', async () => {
  // The title comes in encoded and must go out encoded once; encoding it again as it stands would
  // give %25E9 and so on.
  await recoverMissingPage({ path: '/subpackageB/pages/newWord/index', query: { title: '%E9%9D%99' } }, router)
  await recoverMissingPage({ path: 'pages/gone/index', query: { a: '1' } }, router)
  expect(moves).toEqual(['redirectTo /pkgLiteracy/pages/newWord/index?title=%E9%9D%99', 'reLaunch /pages/index/index?a=1'])
})

test('addresses are encoded once and decoded once', () => {
  expect(appendQuery('/a?x=1', { y: 'a b', z: null })).toBe('/a?x=1&y=a%20b')
  expect(appendQuery('/a', {})).toBe('/a')
  expect(resolveRoute('///subpackageB/pages/newWord/index?id=3')).toBe('/pkgLiteracy/pages/newWord/index?id=3')
  expect(resolveRoute('HTTPS://a.b/pages/list/index')).toBe('HTTPS://a.b/pages/list/index')
  // A lone '%' is malformed and stays as it is, and the number 3 passes through without becoming
  // text.
  expect(decodeQuery({ a: '%20', b: '%', c: 3 })).toEqual({ a: ' ', b: '%', c: 3 })
})
