import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowReactive } from 'vue'
import { STORE_GAME, STORE_READING } from './paths'
import { arrivals, useArrivals } from './useArrivals'

test('a list in view is asked for again, once an older answer has come, and is never hidden for it', async () => {
  const state = shallowReactive({ loading: false })
  const page = { state, visible: true, failure: '', isDeadEnd: false, isDone: false, show: vi.fn(), hide: vi.fn(), retry: vi.fn() }
  const scope = effectScope()
  scope.run(() => useArrivals(page, [STORE_GAME]))
  const calls = async (change: () => void) => {
    change()
    await nextTick()
    return page.show.mock.calls.length
  }

  expect(await calls(() => { arrivals[STORE_READING] = 1 })).toBe(0)
  expect(await calls(() => { arrivals[STORE_GAME] = 1 })).toBe(1)
  expect(await calls(() => { state.loading = true })).toBe(1)
  expect(await calls(() => { arrivals[STORE_GAME] = 2 })).toBe(1)
  expect(await calls(() => { state.loading = false })).toBe(2)
  expect([page.hide, page.retry].flatMap(({ mock }) => mock.calls)).toEqual([])
  scope.stop()
})
