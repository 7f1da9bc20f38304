import { expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { createRedirectPage } from './redirectPage'

const URL = '/pages/redirect/index?scene=a'
const settled = () => new Promise(resolve => setTimeout(resolve))

function redirect(overrides = {}) {
  const parts = {
    ensureBootstrap: async () => {},
    isPageGone: () => false,
    resolve: async () => ({ url: '/b', query: { puid: 'sharer' }, navigationType: 'reLaunch' as const }),
    currentUser: () => ({ userid: 7 }),
    keepLink: vi.fn(),
    reportInvitation: vi.fn(async () => {}),
    leadOn: vi.fn(async () => true),
    openHome: vi.fn(async () => true),
    isLoginAsked: () => false,
    requireLogin: vi.fn(),
    showToast: vi.fn(),
    ...overrides,
  }
  return { parts, page: createRedirectPage(parts) }
}

test('the invitation is reported although the page has been replaced', async () => {
  let start = () => {}
  const { parts, page } = redirect({ ensureBootstrap: () => new Promise<void>((resolve) => { start = resolve }) })
  await page.load('a', URL)
  expect(parts.leadOn).toHaveBeenCalledWith('reLaunch', '/b')
  page.dispose()
  start()
  await settled()
  expect(parts.reportInvitation).toHaveBeenCalledWith('sharer', { userid: 7 }, { puid: 'sharer' })
})

test.each([
  ['an unknown scene', { resolve: () => Promise.reject(new ApiError('链接已失效', 404, { final: true })) }],
  ['a page that is gone', { isPageGone: () => true }],
])('%s leads home with a word', async (_, overrides) => {
  const { parts, page } = redirect(overrides)
  await page.load('a', URL)
  expect(parts.showToast).toHaveBeenCalledWith({ title: '链接已失效' })
  expect(parts.openHome).toHaveBeenCalledOnce()
})

test.each([
  ['an answer that is lost', { resolve: () => Promise.reject(Object.assign(new Error(), { errMsg: 'request:fail' })) }],
  ['a page that couldn\'t be fetched', { leadOn: async () => false }],
])('%s can be asked for again', async (_, overrides) => {
  const { parts, page } = redirect(overrides)
  expect(await page.load('a', URL)).toBe(false)
  expect([parts.showToast.mock.calls.length, parts.openHome.mock.calls.length]).toEqual([0, 0])
})

test.each([
  ['a refused page', {}],
  ['an ended session', { resolve: () => Promise.reject(new Error('登录已失效')) }],
])('%s leaves the login page standing, which leads back to the link', async (_, overrides) => {
  const { parts, page } = redirect({ isLoginAsked: () => true, ...overrides })
  await page.load('a', URL)
  expect(parts.requireLogin).toHaveBeenCalledWith({ type: 'reLaunch', url: URL })
  expect(parts.showToast).not.toHaveBeenCalled()
  expect(parts.openHome).not.toHaveBeenCalled()
})

test('who has left the page stays where they are', async () => {
  const { parts, page } = redirect()
  const loading = page.load('a', URL)
  page.dispose()
  await loading
  expect(parts.leadOn).not.toHaveBeenCalled()
})
