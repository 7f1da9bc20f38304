import { onScopeDispose, watch } from 'vue'
import { topPage } from '@/platform/pages'
import { backHandlers } from './backHandlers'

/** Takes the back presses of the page on top while `active` is true. For use while a component is being set up. */
export function useBackHandler(active: () => boolean, handle: () => unknown, priority: () => number = () => 0): void {
  const owner = topPage()
  let remove: (() => void) | undefined
  watch([active, priority], ([isActive, level]) => {
    remove?.()
    remove = isActive && owner ? backHandlers.add(owner, handle, level) : undefined
  }, { immediate: true, flush: 'sync' })
  onScopeDispose(() => remove?.())
}
