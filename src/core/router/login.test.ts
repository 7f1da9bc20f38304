import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import type { Page } from '@/platform/page'
import * as pages from '@/platform/pages'
import { webPages } from '../config/settings'
import { storage } from '../services'
import { useSessionStore } from '../session/stores'
import { checkLoginForPage, isPublicPage, loginGuard, requireLogin, resumePendingRoute } from './login'
import { appRouter } from './router'

let navigate: MockInstance<typeof appRouter.navigate>
const webPage = (address: string, more = '') => `/pkgCommon/pages/webview/index?pageUrl=${encodeURIComponent(address)}${more}`

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: 0 })
  navigate = vi.spyOn(appRouter, 'navigate').mockImplementation(async (_, { url }) => ({ status: 'success', url }))
  for (const key of ['token', 'app_pending_login']) storage.remove(key)
  pages.pageStack.value = []
})

test('only the first address decides whether the web page is public', () => {
  expect(isPublicPage('/pages/index/index?a=1')).toBe(true)
  expect(isPublicPage('/pages/user/index')).toBe(false)
  expect(isPublicPage(webPage(webPages.privacy))).toBe(true)
  expect(isPublicPage(webPage('https://example.org', `&pageUrl=${encodeURIComponent(webPages.privacy)}`))).toBe(false)
  expect(isPublicPage('/pkgCommon/pages/webview/index')).toBe(false)
  expect(isPublicPage('/pkgCommon/pages/webview/index?pageUrl=%')).toBe(false)
})

test('a refused tab opens after the login, by a tab switch', async () => {
  expect(loginGuard('switchTab', '/pages/user/index')).toMatchObject({ status: 'failed', error: new Error('请先登录') })
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pages/appLogin/index' }, { repeatable: true })
  await vi.advanceTimersByTimeAsync(0)
  await resumePendingRoute()
  expect(navigate).toHaveBeenLastCalledWith('switchTab', { url: '/pages/user/index' })
  expect(storage.getRaw('app_pending_login')).toBeNull()
})

test('refusals that come together open one login page; the later target wins', async () => {
  requireLogin({ type: 'navigateTo', url: '/pkgReading/pages/list/index' })
  requireLogin({ type: 'redirectTo', url: '/pkgReading/pages/rank/index' })
  expect(navigate).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(0)
  await resumePendingRoute()
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: '/pkgReading/pages/rank/index' })
})

test('a guest who can\'t reach the login is led home from a page that would stay empty', async () => {
  pages.pageStack.value = [{ route: 'pages/user/index', fullPath: '/pages/user/index' } as Page]
  navigate.mockResolvedValueOnce({ status: 'failed', url: '' })
  checkLoginForPage()
  await vi.advanceTimersByTimeAsync(0)
  expect(navigate).toHaveBeenLastCalledWith('switchTab', { url: '/pages/index/index' }, { repeatable: true })
})

test.each([[7, '/pages/user/index'], [8, '/pages/index/index']])('a page on which the session of pupil 7 ended opens for pupil %i as %s', async (userid, opened) => {
  storage.setRaw('app_pending_login', { type: 'redirectTo', url: '/pages/user/index', userid: 7, expires: 1 })
  useSessionStore().ready('secret', { userid })
  await resumePendingRoute()
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: opened })
})

test.each([
  ['older than half an hour', { url: '/pages/user/index', expires: 0 }],
  ['of another site', { url: 'https://example.org/pages/a', expires: 1 }],
  ['without a leading slash', { url: 'pages/user/index', expires: 1 }],
])('a target %s leads home instead', async (_, target) => {
  storage.setRaw('app_pending_login', { type: 'navigateTo', ...target })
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
