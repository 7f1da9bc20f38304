/*
 * Counts how often `useArrivals` calls `show` on a page made of mocks, while fake timers move
 * through its second of calm. The steps build on each other, for `arrivals` and the call count
 * carry over.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowReactive } from 'vue'
import { STORE_GAME, STORE_READING } from './paths'
import { arrivals, useArrivals } from './useArrivals'

test('a list in view is asked for again, once an older answer has come and nothing more arrives, and is never hidden for it', async () => {
  vi.useFakeTimers()
  const state = shallowReactive({ loading: false })
  const page = { state, inView: true, visible: true, failure: '', isDeadEnd: false, isDone: false, show: vi.fn(), hide: vi.fn(), retry: vi.fn() }
  const scope = effectScope()
  scope.run(() => useArrivals(page, [STORE_GAME]))
  /** How often the list was asked for, so many milliseconds later. */
  const calls = async (later: number, change = () => {}) => {
    change()
    // The watcher runs on this tick, and only then is there a timer to advance.
    await nextTick()
    vi.advanceTimersByTime(later)
    return page.show.mock.calls.length
  }

  expect(await calls(1000, () => { arrivals[STORE_READING] = 1 })).toBe(0)
  for (let count = 1; count <= 400; count++) expect(await calls(100, () => { arrivals[STORE_GAME] = count })).toBe(0)
  // The 400th arrival is already 100 ms old, so 900 more complete the 1000.
  expect(await calls(900)).toBe(1)
  expect(await calls(500, () => { arrivals[STORE_GAME] = 401 })).toBe(1)
  // Loading cancels the timer after 500 ms; its end starts a full one.
  expect(await calls(1000, () => { state.loading = true })).toBe(1)
  expect(await calls(1000, () => { state.loading = false })).toBe(2)
  expect(await calls(5000)).toBe(2)
  expect([page.hide, page.retry].flatMap(({ mock }) => mock.calls)).toEqual([])
  scope.stop()
  vi.useRealTimers()
})
