/*
 * Presses a button inside an element that carries the long-press listeners, and counts the holds
 * and the clicks that reach the button.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { useLongPress } from './useLongPress'

function mountRow() {
  vi.useFakeTimers()
  const [held, clicked] = [vi.fn(), vi.fn()]
  const row = mount({
    setup() {
      const press = useLongPress(held)
      // The listeners sit on the parent: its capture handler sees a click first and can keep it
      // from the button.
      return () => h('div', press, [h('button', { onClick: clicked })])
    },
  }).get('button')
  return { row, held, clicked, down: () => row.trigger('pointerdown', { isPrimary: true, clientX: 10, clientY: 10 }) }
}

test('holding is no tap, and the next tap is one again', async () => {
  const { row, held, clicked, down } = mountRow()
  await down()
  vi.advanceTimersByTime(500)
  await row.trigger('click')
  expect([held.mock.calls.length, clicked.mock.calls.length]).toEqual([1, 0])
  // A new pointerdown clears the held state, and the lift stops the timer, so 500 ms more add no
  // second hold.
  await down()
  await row.trigger('pointerup')
  await row.trigger('click')
  vi.advanceTimersByTime(500)
  expect([held.mock.calls.length, clicked.mock.calls.length]).toEqual([1, 1])
})

// From (10, 10) to (10, 40) is 30 pixels, beyond the 10 allowed; a cancel stops the timer without
// measuring.
test.each([['pointermove', { clientX: 10, clientY: 40 }], ['pointercancel', {}]])('scrolling is no holding (%s)', async (event, at) => {
  const { row, held, down } = mountRow()
  await down()
  await row.trigger(event, at)
  vi.advanceTimersByTime(500)
  expect(held).not.toHaveBeenCalled()
})
