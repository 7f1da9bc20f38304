import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { onWindowResize } from '@/platform/device'
import { showToast } from '@/platform/dialogs'
import { keepOrientation, windowOrientation } from '@/platform/orientation'
import { useOwnPage } from '@/platform/usePage'

/** Turns the device as the page's route wants it, while the page is in view. For use while a page's view is being set up. */
export function usePageOrientation(visible: () => boolean) {
  const { pageOrientation = 'portrait' } = useOwnPage().options
  const current = shallowRef(windowOrientation())
  let release = () => {}

  function turn(): void {
    release()
    release = keepOrientation(pageOrientation, () => showToast({ title: '横屏设置失败，请返回重试' }))
  }

  onScopeDispose(onWindowResize(() => { current.value = windowOrientation() }))
  watch(visible, isVisible => isVisible ? turn() : release(), { immediate: true, flush: 'sync' })
  onScopeDispose(() => release())
  return {
    /** The device is held the other way. */
    needsTurn: computed(() => current.value !== pageOrientation),
    turn,
  }
}
