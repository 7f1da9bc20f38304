import { computed, type ComputedRef, onScopeDispose, shallowRef, watch } from 'vue'

const PAUSE = 40

/**
 * Shows a long list a slice at a time, so that its first entries stand at once.
 * Everything up to the entry `minimumIndex` is shown from the start.
 */
export function useProgressiveReveal<Item>(
  list: () => Item[] | null | undefined,
  enabled: () => boolean,
  step: number,
  minimumIndex: () => number = () => -1,
): ComputedRef<Item[]> {
  const limit = shallowRef(step)
  let timer: ReturnType<typeof setInterval> | undefined
  let known: Item[] | null | undefined

  function grow(): void {
    limit.value += step
    if (limit.value >= (list()?.length ?? 0)) clearInterval(timer)
  }

  watch([list, enabled, minimumIndex, () => list()?.length], ([items, isEnabled, minimum]) => {
    clearInterval(timer)
    if (items !== known) limit.value = step
    known = items
    limit.value = Math.max(limit.value, minimum + 1)
    if (isEnabled && items && items.length > limit.value) timer = setInterval(grow, PAUSE)
  }, { immediate: true, flush: 'sync' })
  onScopeDispose(() => clearInterval(timer))

  return computed(() => {
    const items = list() ?? []
    return items.length <= limit.value ? items : items.slice(0, limit.value)
  })
}
