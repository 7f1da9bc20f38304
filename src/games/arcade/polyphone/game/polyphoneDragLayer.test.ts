/*
 * Plays fingers on the drag layer with made-up elements and events, and a game reduced to canDrag
 * and sortInto. create() already puts finger 1 down at (10, 100), so each test goes on from a word
 * that has been taken.
 */
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { createPolyphoneDragLayer } from './polyphoneDragLayer'
import type { BeltItem } from './sortingBelt'

/**
 * Both bins lie between 200 and 300 in height; across they take 0 to 100 and 120 to 220, with a
 * gap of 20.
 */
const bin = (left: number) => ({ getBoundingClientRect: () => ({ left, right: left + 100, top: 200, bottom: 300 }) }) as Element

function create() {
  const isOpen = ref(true)
  const sortInto = vi.fn()
  const layer = createPolyphoneDragLayer({ canDrag: () => isOpen.value, sortInto }, () => [bin(0), bin(120)])
  const card = { drag: null, dropPinned: false } as BeltItem
  const element = Object.assign(bin(0), { setPointerCapture() {}, parentElement: bin(0) })
  const touch = (type: string, clientX: number, clientY: number, pointerId = 1) => ({ type, clientX, clientY, pointerId, button: 0, currentTarget: element }) as unknown as PointerEvent
  layer.onItemTouchStart(touch('pointerdown', 10, 100), card)
  const drop = (x: number, y: number, type = 'pointerup') => {
    layer.onItemTouchMove(touch('pointermove', x, y))
    layer.onItemTouchEnd(touch(type, x, y))
  }
  return { layer, card, touch, drop, sortInto, isOpen }
}

it('carries a word with the finger and drops it into the bin below', () => {
  const { layer, card, touch, drop, sortInto } = create()
  layer.onItemTouchMove(touch('pointermove', 130, 250))
  // The way is counted from where the finger came down: 130 - 10 and 250 - 100.
  expect([card.drag, layer.state.dragOverIndex]).toEqual([{ x: 120, y: 150 }, 1])
  // The corner of the first bin: its edges belong to it.
  drop(100, 300)
  expect(sortInto).toHaveBeenCalledExactlyOnceWith(0, card)
  expect([card.drag, layer.state.dragOverIndex]).toEqual([null, -1])
})

// The first finger went 4 + 4 = 8 pixels, and a drag needs more than 8.
it.each([
  ['a finger that hardly moved', 14, 104, 'pointerup'],
  ['a drop between two bins', 110, 250, 'pointerup'],
  ['a touch that the system took away', 50, 250, 'pointercancel'],
])('puts the word back after %s', (_, x, y, type) => {
  const { card, drop, sortInto } = create()
  drop(x, y, type)
  expect(sortInto).not.toHaveBeenCalled()
  expect(card.drag).toBeNull()
})

it('takes no second finger, and lets go when the game is paused', () => {
  const { layer, card, touch, drop, sortInto, isOpen } = create()
  layer.onItemTouchStart(touch('pointerdown', 50, 100, 2), card)
  layer.onItemTouchEnd(touch('pointerup', 50, 250, 2))
  expect(card.drag).not.toBeNull()
  // The layer watches canDrag synchronously, so the word is free before the next line.
  isOpen.value = false
  expect(card.drag).toBeNull()
  drop(50, 250)
  expect(sortInto).not.toHaveBeenCalled()
})
