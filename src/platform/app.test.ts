/*
 * Drives the page stack with Back presses while a page is still loading. The views are promises
 * that the test settles by hand, so presses fall exactly between a navigation and its arrival or
 * failure.
 */
import { expect, test, vi } from 'vitest'
import { setBackPressHandler, startApp } from './app'
import { setupPages } from './pageRoutes'
import { navigateTo, pageStack } from './pages'

// The page of a test has no viewport to fit.
vi.mock('./notch')

const pressBack = () => dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
const open = () => pageStack.value.map(page => page.route)

test('whoever presses Back until something happens on a slow line goes one step, and is asked first where a page asks', async () => {
  let arrive: ((view: object | Promise<never>) => void) | undefined
  const routes = ['home', 'work', 'slow', 'lost'].map(path => ({ path, options: {} }))
  setupPages({ routes, loadView: async ({ path }) => ['slow', 'lost'].includes(path) ? new Promise((resolve) => { arrive = resolve }) : {} })
  startApp(() => '/home')
  navigateTo({ url: '/work' })
  await vi.waitFor(() => expect(open()).toEqual(['home', 'work']))

  navigateTo({ url: '/slow' })
  await vi.waitFor(() => expect(arrive).toBeDefined())
  // The first press queues a step behind the loading page; the other two return early while
  // `isSteppingBack` is set.
  for (let press = 0; press < 3; press++) pressBack()
  const ask = vi.fn(() => true)
  setBackPressHandler(ask)
  // The handler is asked before that flag is looked at, so it hears this press although a step is
  // pending.
  pressBack()
  expect(ask).toHaveBeenCalledOnce()
  setBackPressHandler(() => false)
  arrive!({})
  await vi.waitFor(() => expect(open()).toEqual(['home', 'work']))
  // Gives a surplus step time to show itself, which would leave only home.
  await new Promise(resolve => setTimeout(resolve))
  expect(open()).toEqual(['home', 'work'])
  // One that can't be fetched leaves everything as it was.
  arrive = undefined
  navigateTo({ url: '/lost' })
  await vi.waitFor(() => expect(arrive).toBeDefined())
  pressBack()
  arrive!(Promise.reject(new Error('no network')))
  await new Promise(resolve => setTimeout(resolve))
  expect(open()).toEqual(['home', 'work'])
  // Works only if the step before has completed; otherwise the flag would swallow this press.
  pressBack()
  await vi.waitFor(() => expect(open()).toEqual(['home']))
})
