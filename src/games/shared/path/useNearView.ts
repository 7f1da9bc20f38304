import { shallowRef } from 'vue'

/** What stands so many pixels above or below the view is drawn already. */
const AHEAD = 600

/**
 * Lets a map of hundreds of levels draw only what the pupil has been near to: all of it at once keeps a cheap phone busy for a
 * second. `look` belongs on the map's scroll event, and is called by whoever moves the map. `isNear` asks for a height on the
 * map, from 0 at its upper edge to 1 at the lower.
 */
export function useNearView(map: () => HTMLElement | null | undefined) {
  const seen = shallowRef({ top: 1, bottom: 0 })

  function look(): void {
    const { scrollTop = 0, scrollHeight = 0, clientHeight = 0 } = map() ?? {}
    if (!scrollHeight) return
    const { top, bottom } = seen.value
    // Some more than is needed now, so that not every step draws anew.
    if (scrollTop - AHEAD / 2 < top * scrollHeight) seen.value = { top: (scrollTop - AHEAD) / scrollHeight, bottom: seen.value.bottom }
    if (scrollTop + clientHeight + AHEAD / 2 > bottom * scrollHeight) seen.value = { top: seen.value.top, bottom: (scrollTop + clientHeight + AHEAD) / scrollHeight }
  }

  return {
    look,
    isNear: (height: number): boolean => height >= seen.value.top && height <= seen.value.bottom,
  }
}
