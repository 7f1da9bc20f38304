/*
 * Checks how guests are sent to the login and where the window goes afterwards. Navigation is
 * mocked, so no page really opens: the tests lay out the page stack, the token and the remembered
 * target by hand, then read which calls were made.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import type { Page } from '@/platform/page'
import * as pages from '@/platform/pages'
import { webPages } from '../config/settings'
import { storage, windowStore } from '../services'
import { useSessionStore } from '../session/stores'
import { checkLoginForPage, isPublicPage, loginGuard, pageForSuccessor, requireLogin, resumePendingRoute } from './login'
import { appRouter } from './router'

let navigate: MockInstance<typeof appRouter.navigate>
/**
 * The address is encoded whole, so that its own "?" and "&" don't split the query; `more` is
 * appended as it is.
 */
const webPage = (address: string, more = '') => `/pkgCommon/pages/webview/index?pageUrl=${encodeURIComponent(address)}${more}`

beforeEach(() => {
  setActivePinia(createPinia())
  // The clock starts at 0, so a target with `expires: 0` has already run out and one with
  // `expires: 1` is still good.
  vi.useFakeTimers({ now: 0 })
  // Each navigation succeeds unless a test overrides it. A failed one would set off
  // goOnWithoutLogin, which navigates again.
  navigate = vi.spyOn(appRouter, 'navigate').mockImplementation(async (_, { url }) => ({ status: 'success', url }))
  storage.remove('token')
  windowStore.remove('app_pending_login')
  pages.pageStack.value = []
})

test('only the first address decides whether the web page is public', () => {
  expect(isPublicPage('/pages/index/index?a=1')).toBe(true)
  expect(isPublicPage('/pages/user/index')).toBe(false)
  expect(isPublicPage(webPage(webPages.privacy))).toBe(true)
  expect(isPublicPage(webPage('https://example.org', `&pageUrl=${encodeURIComponent(webPages.privacy)}`))).toBe(false)
  expect(isPublicPage('/pkgCommon/pages/webview/index')).toBe(false)
  // A lone "%" can't be decoded. The error is caught, and the page counts as guarded.
  expect(isPublicPage('/pkgCommon/pages/webview/index?pageUrl=%')).toBe(false)
})

test('a refused tab opens after the login, by a tab switch', async () => {
  expect(loginGuard('switchTab', '/pages/user/index')).toMatchObject({ status: 'failed', error: new Error('请先登录') })
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pages/appLogin/index' }, { repeatable: true })
  // Lets the navigation to the login settle, which resets loginNavigationInFlight. That flag
  // belongs to the module and outlasts a single test.
  await vi.advanceTimersByTimeAsync(0)
  await resumePendingRoute()
  expect(navigate).toHaveBeenLastCalledWith('switchTab', { url: '/pages/user/index' })
  expect(windowStore.getRaw('app_pending_login')).toBeNull()
})

test('refusals that come together open one login page; the later target wins', async () => {
  requireLogin({ type: 'navigateTo', url: '/pkgReading/pages/list/index' })
  // The target is remembered before requireLogin looks whether a login is open, so this call
  // replaces the first target though it opens nothing.
  requireLogin({ type: 'redirectTo', url: '/pkgReading/pages/rank/index' })
  expect(navigate).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(0)
  await resumePendingRoute()
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: '/pkgReading/pages/rank/index' })
})

// The boot page is public, yet it only leads on, so goOnWithoutLogin treats it like a guarded one.
test.each(['pages/user/index', 'pages/appBoot/index'])('a guest who can\'t reach the login is led home from %s, which would stay empty', async (route) => {
  pages.pageStack.value = [{ route, fullPath: `/${route}` } as Page]
  // Only the attempt to open the login fails; the way home succeeds again.
  navigate.mockResolvedValueOnce({ status: 'failed', url: '' })
  requireLogin()
  await vi.advanceTimersByTimeAsync(0)
  expect(navigate).toHaveBeenLastCalledWith('switchTab', { url: '/pages/index/index' }, { repeatable: true })
})

test('unfinished work stays open while the login can\'t be reached, which is asked for again', async () => {
  const route = 'pkgLiteracy/pages/wordXxl/index'
  pages.pageStack.value = [{ route, fullPath: `/${route}`, holdsWork: () => true } as Page]
  navigate.mockResolvedValueOnce({ status: 'failed', url: '' })
  checkLoginForPage()
  // The second attempt comes 10 seconds after the failure and succeeds, so a whole minute brings
  // two calls and not a third.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(navigate.mock.calls.map(([type, { url }]) => [type, url])).toEqual(Array(2).fill(['navigateTo', '/pages/appLogin/index']))
})

// The target carries userid 7. For pupil 8 takeTarget drops it, and the home tab opens instead.
test.each([[7, '/pages/user/index'], [8, '/pages/index/index']])('a page on which the session of pupil 7 ended opens for pupil %i as %s', async (userid, opened) => {
  windowStore.setRaw('app_pending_login', { type: 'redirectTo', url: '/pages/user/index', userid: 7, expires: 1 })
  useSessionStore().ready('secret', { userid })
  await resumePendingRoute()
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: opened })
})

test('the page on which a session ended is found again however late somebody signs in, as long as it is open', async () => {
  const back = vi.spyOn(appRouter, 'back').mockResolvedValue({ status: 'success', url: '' })
  const [work, login] = ['/pkgHomework/pages/customizeUpload/index?id=1', '/pages/appLogin/index'].map(url => ({ route: url.slice(1).split('?')[0], fullPath: url }) as Page)
  const signInLate = (open: Page[]) => {
    pages.pageStack.value = open
    // This target has run out at once, so it counts only while its page lies directly below the
    // login. The comparison includes the query, here id=1.
    windowStore.setRaw('app_pending_login', { type: 'redirectTo', url: work!.fullPath, userid: 7, isBelow: true, expires: 0 })
    useSessionStore().ready('secret', { userid: 7 })
    return resumePendingRoute()
  }
  await signInLate([work!, login!])
  // Going back uncovers the page with its work; a navigation would open it anew.
  expect([back.mock.calls.length, navigate.mock.calls.length]).toEqual([1, 0])
  await signInLate([login!])
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pages/index/index' })
})

test.each([
  ['the same pupil', 7, '/pkgReading/pages/list/index?id=1'],
  ['another pupil', 8, '/pages/index/index'],
])('when another window signs in %s instead of pupil 7, at once or after a while, this one goes on there', (_, userid, opened) => {
  const show = (url: string) => { pages.pageStack.value = [{ route: url.slice(1).split('?')[0], fullPath: url } as Page] }
  // Writes to the storage directly, past this window's session store, which therefore still holds
  // pupil 7, as when another window signs in.
  const signIn = (userid: number) => {
    storage.setRaw('userInfo', { userid })
    storage.setRaw('token', 'secret')
  }
  useSessionStore().ready('secret', { userid: 7 })
  show('/pkgReading/pages/list/index?id=1')
  signIn(userid)
  expect(pageForSuccessor()).toBe(opened)

  storage.remove('token')
  // Besides naming the login page, this call remembers the list page as belonging to pupil 7,
  // which the last expectation relies on.
  expect(pageForSuccessor()).toBe('/pages/appLogin/index')
  // Has to come after the call above, which takes the owner of the remembered page from this
  // store.
  useSessionStore().clear()
  show('/pages/appLogin/index')
  signIn(userid)
  expect(pageForSuccessor()).toBe(opened)
})

test.each([
  ['older than half an hour', { url: '/pages/user/index', expires: 0 }],
  ['of another site', { url: 'https://example.org/pages/a', expires: 1 }],
  ['without a leading slash', { url: 'pages/user/index', expires: 1 }],
])('a target %s leads home instead', async (_, target) => {
  // The stack is empty, so no open page can rescue the target that has run out. The other two are
  // still in time, but don't match APP_PAGE, which wants a path beginning with /pages/ or a /pkg
  // folder.
  windowStore.setRaw('app_pending_login', { type: 'navigateTo', ...target })
  await resumePendingRoute()
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pages/index/index' })
})

test('a guest may not stay on a guarded page', () => {
  pages.pageStack.value = [{ route: 'pages/user/index', fullPath: '/pages/user/index' } as Page]
  expect(checkLoginForPage()).toBe(false)
  expect(navigate).toHaveBeenCalledOnce()
  storage.setRaw('token', 'secret')
  expect(checkLoginForPage()).toBe(true)
})
