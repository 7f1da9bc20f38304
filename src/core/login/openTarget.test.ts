/*
 * Opens a tab page and the login page through the router and checks that openLoginTarget ends on
 * the tab page again.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { setupPages } from '@/platform/pageRoutes'
import { topPage } from '@/platform/pages'
import { navigate } from '../router/router'
import { openLoginTarget } from './openTarget'

test('who signs in right after the start still leaves the login page', async () => {
  setActivePinia(createPinia())
  const routes = [{ path: 'pages/index/index', options: { isTabBar: true } }, { path: 'pages/appLogin/index', options: {} }]
  setupPages({ routes, loadView: async () => ({}) })
  await navigate('switchTab', { url: '/pages/index/index' })
  // The moves follow one another without a pause, which is what makes this a login right after the
  // start.
  await navigate('navigateTo', { url: '/pages/appLogin/index' })
  await openLoginTarget()
  expect(topPage()?.route).toBe('pages/index/index')
})
