/*
 * Drives the step-by-step reveal of a list with a fake clock, and checks both how many entries
 * show and that no interval is left running.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { useProgressiveReveal } from './useProgressiveReveal'

const listOf = (length: number) => Array.from({ length }, (_, index) => index)

beforeEach(() => void vi.useFakeTimers())

test('a long list grows until it is whole, and a new one starts again', () => {
  const state = reactive({ list: listOf(20) as number[] | null, enabled: true, minimum: -1 })
  const scope = effectScope()
  const shown = scope.run(() => useProgressiveReveal(() => state.list, () => state.enabled, 3, () => state.minimum))!
  const after = (time: number) => {
    vi.advanceTimersByTime(time)
    return shown.value.length
  }
  // Steps of 3 every 40 ms: 3, 6, 9, then four more in 160 ms raise the limit to 21, which covers
  // all 20 and ends the interval.
  expect([after(0), after(40), after(40), after(160)]).toEqual([3, 6, 9, 20])
  expect(vi.getTimerCount()).toBe(0)

  state.list = listOf(30)
  expect(after(0)).toBe(3)
  state.minimum = 10
  // Index 10 needs 11 entries, so the limit jumps from 3 to 11 and grows by 3 from there.
  expect([after(0), after(40)]).toEqual([11, 14])
  state.enabled = false
  expect(after(400)).toBe(14)
  state.list = null
  expect(after(0)).toBe(0)

  // An interval runs again here, so that stopping the scope has one to clear.
  Object.assign(state, { list: listOf(30), enabled: true })
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
