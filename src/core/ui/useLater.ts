import { readonly, shallowRef, watch } from 'vue'
import { useTimer } from './useTimer'

/** Follows the getter, but turns true only so many milliseconds after it. */
export function useLater(isWanted: () => boolean, delay: number) {
  const isDue = shallowRef(false)
  const timer = useTimer()
  watch(isWanted, (wanted) => {
    timer.stop()
    if (wanted) timer.start(() => { isDue.value = true }, delay)
    else isDue.value = false
  }, { immediate: true })
  return readonly(isDue)
}
