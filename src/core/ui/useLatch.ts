import { shallowRef, type ShallowRef, watch } from 'vue'

/** Turns true with the getter and stays so. A popup that was opened once keeps its content. */
export function useLatch(isWanted: () => unknown): Readonly<ShallowRef<boolean>> {
  const latched = shallowRef(false)
  watch(isWanted, (wanted) => { latched.value ||= !!wanted }, { immediate: true, flush: 'sync' })
  return latched
}
