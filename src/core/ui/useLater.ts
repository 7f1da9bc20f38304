import { onScopeDispose, readonly, shallowRef, watch } from 'vue'

/** Follows the getter, but turns true only so many milliseconds after it. */
export function useLater(isWanted: () => boolean, delay: number) {
  const isDue = shallowRef(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(isWanted, (wanted) => {
    clearTimeout(timer)
    if (wanted) timer = setTimeout(() => { isDue.value = true }, delay)
    else isDue.value = false
  }, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))
  return readonly(isDue)
}
