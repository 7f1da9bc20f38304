import { onScopeDispose, watch } from 'vue'
import { keepScreenOn } from '@/platform/screen'

/** Keeps the screen on for pupils who follow the page without touching it. `isWanted` has to turn false while the page is hidden. */
export function useScreenOn(isWanted: () => boolean): void {
  let letGo = () => {}
  watch(isWanted, (wanted) => {
    letGo()
    letGo = wanted ? keepScreenOn() : () => {}
  }, { immediate: true })
  onScopeDispose(() => letGo())
}
