import { shallowReactive, watch } from 'vue'
import type { PolyphoneSortGame } from './polyphoneSortGame'
import type { BeltItem } from './sortingBelt'

interface Point { x: number, y: number }
type Edges = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>

/** A finger that moves less has only tapped. Both directions together, in pixels. */
const TAP = 8

const hitRectIndex = ({ x, y }: Point, rectangles: readonly Edges[]): number =>
  rectangles.findIndex(({ left, right, top, bottom }) => left <= x && x <= right && top <= y && y <= bottom)

/** Turns touches into words that are carried to a bin. What a drop means is the game's matter. */
export function createPolyphoneDragLayer(game: Pick<PolyphoneSortGame, 'canDrag' | 'sortInto'>, findBins: () => readonly Element[]) {
  const state = shallowReactive({ /** The bin under the finger. */ dragOverIndex: -1 })
  const measureBins = () => findBins().map(bin => bin.getBoundingClientRect())
  let drag: { card: BeltItem, pointer: number, from: Point, hasMoved: boolean, bins: Edges[] } | null = null

  function end(): typeof drag {
    const ended = drag
    drag = null
    state.dragOverIndex = -1
    return ended
  }

  function cancelDrag(): void {
    const dropped = end()
    if (dropped) dropped.card.drag = null
  }

  const stop = watch(game.canDrag, canDrag => canDrag || cancelDrag(), { flush: 'sync' })

  return {
    state,
    cancelDrag,

    onItemTouchStart(event: PointerEvent, card: BeltItem): void {
      if (drag || card.drag || event.button || !game.canDrag()) return
      const element = event.currentTarget as HTMLElement
      // However fast the finger is, its moves keep coming.
      element.setPointerCapture(event.pointerId)
      // It is taken where it is seen: the picture glides behind the game.
      card.x = element.getBoundingClientRect().left - element.parentElement!.getBoundingClientRect().left
      drag = { card, pointer: event.pointerId, from: { x: event.clientX, y: event.clientY }, hasMoved: false, bins: measureBins() }
      card.drag = { x: 0, y: 0 }
    },

    onItemTouchMove({ pointerId, clientX, clientY }: PointerEvent): void {
      if (drag?.pointer !== pointerId) return
      const way = { x: clientX - drag.from.x, y: clientY - drag.from.y }
      drag.card.drag = way
      drag.hasMoved ||= Math.abs(way.x) + Math.abs(way.y) > TAP
      state.dragOverIndex = hitRectIndex({ x: clientX, y: clientY }, drag.bins)
    },

    /** Also for a touch that the system has taken away. */
    onItemTouchEnd({ type, pointerId, clientX, clientY }: PointerEvent): void {
      if (drag?.pointer !== pointerId) return
      const { card, hasMoved } = end()!
      const bin = hasMoved && type === 'pointerup' ? hitRectIndex({ x: clientX, y: clientY }, measureBins()) : -1
      if (bin >= 0) game.sortInto(bin, card)
      if (!card.dropPinned) card.drag = null
    },

    dispose(): void {
      stop()
      cancelDrag()
    },
  }
}
