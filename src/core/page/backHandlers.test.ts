/*
 * Checks which handler BackHandlerStack picks for a press, and that `back` answers true only when
 * that one takes it.
 */
import { expect, test, vi } from 'vitest'
import { BackHandlerStack } from './backHandlers'

const page = { id: 1 }

test('the overlay on top takes the press, and without overlays the page goes back', () => {
  const stack = new BackHandlerStack()
  const popup = vi.fn()
  const sheet = vi.fn()
  const removePopup = stack.add(page, popup, 999_998)
  const removeSheet = stack.add(page, sheet, 999_997)
  expect(stack.back(page)).toBe(true)
  expect([popup, sheet].map(handle => handle.mock.calls.length)).toEqual([1, 0])
  removePopup()
  // Removing twice does no harm: the entry is gone already, and the sheet's stays.
  removePopup()
  expect(stack.back(page)).toBe(true)
  expect(sheet).toHaveBeenCalledOnce()
  removeSheet()
  expect(stack.back(page)).toBe(false)
})

test('among equals the one activated last takes the press', () => {
  const stack = new BackHandlerStack()
  const taken: string[] = []
  const removeFirst = stack.add(page, () => taken.push('first'))
  stack.add(page, () => taken.push('second'))
  stack.back(page)
  removeFirst()
  // Equal priorities go to the later entry, and adding again puts a handler at the end of the
  // list.
  stack.add(page, () => taken.push('first again'))
  stack.back(page)
  expect(taken).toEqual(['second', 'first again'])
})

test('only one handler of the page itself is asked, and it may decline', () => {
  const stack = new BackHandlerStack()
  const below = vi.fn()
  const elsewhere = vi.fn()
  stack.add(page, below)
  // Priority 1 beats the 0 of `below`. When the chosen handler declines, `back` returns false
  // without asking the next one.
  stack.add(page, () => false, 1)
  // Even priority 2 doesn't count here, since the owner is another page.
  stack.add({ id: 2 }, elsewhere, 2)
  expect(stack.back(page)).toBe(false)
  expect([below, elsewhere].some(handle => handle.mock.calls.length)).toBe(false)
})
