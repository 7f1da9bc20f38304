import { inject, onScopeDispose, watch } from 'vue'
import { topPage } from '@/platform/pages'
import { pageKey } from '@/platform/usePage'
import { backHandlers } from './backHandlers'

/** Takes the back presses of the component's page while `active` is true. For use while a component is being set up. */
export function useBackHandler(active: () => boolean, handle: () => unknown, priority: () => number = () => 0): void {
  // Not simply the page on top: a late answer may bring up an overlay on a page that is covered by now.
  const owner = inject(pageKey, null) ?? topPage()
  let remove: (() => void) | undefined
  watch([active, priority], ([isActive, level]) => {
    remove?.()
    remove = isActive && owner ? backHandlers.add(owner, handle, level) : undefined
  }, { immediate: true, flush: 'sync' })
  onScopeDispose(() => remove?.())
}
