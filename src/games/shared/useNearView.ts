import { onScopeDispose, shallowRef } from 'vue'

/** What stands so many pixels above or below the view is drawn already. */
const AHEAD = 600

/**
 * Lets a map of hundreds of levels draw only what the pupil has been near to: all of it at once keeps a cheap phone busy for a
 * second. `look` is called by whoever shows or moves the map. `isNear` asks for a height on the map, from 0 at its upper edge to
 * 1 at the lower.
 */
export function useNearView(map: () => HTMLElement | null | undefined) {
  const seen = shallowRef({ top: 1, bottom: 0 })

  function look(): void {
    const { top: start = 0, height = 0 } = map()?.getBoundingClientRect() ?? {}
    if (!height) return
    const { top, bottom } = seen.value
    const end = innerHeight - start
    // Some more than is needed now, so that not every step draws anew.
    const isAboveDrawn = -start - AHEAD / 2 < top * height
    const isBelowDrawn = end + AHEAD / 2 > bottom * height
    if (isAboveDrawn || isBelowDrawn) seen.value = { top: isAboveDrawn ? (-start - AHEAD) / height : top, bottom: isBelowDrawn ? (end + AHEAD) / height : bottom }
  }

  const over = new AbortController()
  addEventListener('scroll', ({ target }) => {
    // Covered pages needn't be measured.
    if ((target as Node).contains(map() ?? null)) look()
  }, { capture: true, passive: true, signal: over.signal })
  onScopeDispose(() => over.abort())

  return {
    look,
    isNear: (height: number): boolean => height >= seen.value.top && height <= seen.value.bottom,
  }
}
