const DISTANCE = 40

/** Listeners for an area that is swiped sideways: 1 towards the next thing, -1 back. */
export function useSwipe(swiped: (step: 1 | -1) => void) {
  let start: { id: number, x: number, y: number } | null = null

  return {
    pointerdown({ pointerId, pointerType, clientX, clientY }: PointerEvent): void {
      // A mouse that moves across a text selects it.
      if (pointerType !== 'mouse') start ??= { id: pointerId, x: clientX, y: clientY }
    },
    pointerup({ pointerId, clientX, clientY }: PointerEvent): void {
      if (start?.id !== pointerId) return
      const across = clientX - start.x
      const along = Math.abs(clientY - start.y)
      start = null
      if (Math.abs(across) >= DISTANCE && Math.abs(across) > along) swiped(across < 0 ? 1 : -1)
    },
    pointercancel({ pointerId }: PointerEvent): void {
      if (start?.id === pointerId) start = null
    },
  }
}
