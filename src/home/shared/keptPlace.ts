import { onScopeDispose, shallowRef, watch } from 'vue'

/** As long as a call may take. */
const PATIENCE = 10_000

/** Whether the place of something that hasn't arrived is still kept free, so that nothing moves under a finger when it does. */
export function useKeptPlace(arrived: () => boolean) {
  const isKept = shallowRef(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  watch(arrived, (isHere) => {
    clearTimeout(timer)
    isKept.value = !isHere
    if (!isHere) timer = setTimeout(() => { isKept.value = false }, PATIENCE)
  }, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))
  return isKept
}
