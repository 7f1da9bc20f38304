import { onScopeDispose, readonly, shallowRef } from 'vue'
import { whenIdle } from '@/platform/idle'

/** Turns true once the page has been painted for the first time. What may come a moment later waits for it, so that the page itself stands at once. */
export function usePainted() {
  const isPainted = shallowRef(false)
  onScopeDispose(whenIdle(() => { isPainted.value = true }))
  return readonly(isPainted)
}
