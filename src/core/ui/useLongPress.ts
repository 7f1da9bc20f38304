import { useTimer } from './useTimer'

const HELD = 500
/** A resting finger trembles by so many pixels. */
const STEADY = 10

/**
 * Listeners, for `v-bind`, that tell when something inside an element is held down, by finger or mouse. The click with which
 * holding ends is swallowed; moving the finger, as for scrolling, is no holding.
 * With `onRelease` they tell when the finger is lifted: only then may an iPhone copy something.
 */
export function useLongPress(held: (target: Element) => void, { onRelease = false } = {}) {
  const timer = useTimer()
  let start = { x: 0, y: 0 }
  let isHeld = false

  return {
    onPointerdown({ target, clientX, clientY, isPrimary, button }: PointerEvent): void {
      timer.stop()
      isHeld = false
      if (!isPrimary || button) return
      start = { x: clientX, y: clientY }
      timer.start(() => {
        isHeld = true
        if (!onRelease) held(target as Element)
      }, HELD)
    },
    onPointermove({ clientX, clientY }: PointerEvent): void {
      if (Math.hypot(clientX - start.x, clientY - start.y) > STEADY) timer.stop()
    },
    onPointerup({ target }: PointerEvent): void {
      timer.stop()
      if (isHeld && onRelease) held(target as Element)
    },
    onPointercancel: timer.stop,
    onPointerleave: timer.stop,
    // The system's own menu would come at the same moment.
    onContextmenu: (event: Event) => event.preventDefault(),
    onClickCapture(event: Event): void {
      if (!isHeld) return
      isHeld = false
      event.stopPropagation()
      event.preventDefault()
    },
  }
}
