/*
 * Checks usePriceRoll on fake timers, so that each step of a roll can be seen without waiting. The
 * helper roll runs it in an effect scope of its own over reactive props; a test changes those,
 * waits a tick for the watcher and reads the shown number.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive } from 'vue'
import { usePriceRoll } from './priceRoll'

beforeEach(() => void vi.useFakeTimers())

function roll(price: number, displayPrice = 0) {
  const props = reactive({ price, displayPrice, waitingTime: 0, active: true })
  const scope = effectScope()
  // Outside a component only an effect scope can end the watcher and its timer.
  const shown = scope.run(() => usePriceRoll(() => props))!
  /** Every number seen until the roll ends. */
  const watchRoll = () => {
    const seen = [shown.value]
    while (vi.getTimerCount()) {
      vi.advanceTimersToNextTimer()
      seen.push(shown.value)
    }
    return seen
  }
  return { props, scope, shown, watchRoll }
}

// The step is a thirtieth of the way, rounded and at least 1: 1000 / 30 gives 33, so 30 steps
// reach 990 and the 31st lands on 1000.
test.each([
  [0, 1000, 31, 33],
  [0, 44, 44, 1],
  [500, 20, 30, 484],
])('from %i to %i in %i steps', (from, to, steps, second) => {
  const seen = roll(to, from).watchRoll()
  expect([seen.length - 1, seen[0], seen[1], seen.at(-1)]).toEqual([steps, from, second, to])
})

test('the next roll starts where the last one was meant to end, even while it waited unseen', async () => {
  const { props, scope, shown, watchRoll } = roll(100)
  watchRoll()
  Object.assign(props, { price: 200, active: false })
  await nextTick()
  expect(shown.value).toBe(200)
  Object.assign(props, { price: 230, active: true })
  await nextTick()
  expect(watchRoll()[0]).toBe(200)
  // After a price that is no number there is nothing to roll from, so 50 appears at once.
  props.price = Number.NaN
  await nextTick()
  props.price = 50
  await nextTick()
  expect(shown.value).toBe(50)
  props.price = 90
  await nextTick()
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
