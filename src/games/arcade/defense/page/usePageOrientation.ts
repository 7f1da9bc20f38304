import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { onWindowResize } from '@/platform/device'
import { showToast } from '@/platform/dialogs'
import { canTurnWindow, keepOrientation, layDialogsAcross, windowOrientation } from '@/platform/orientation'
import { useOwnPage } from '@/platform/usePage'

/** Turns the device as the page's route wants it, while the page is in view. For use while a page's view is being set up. */
export function usePageOrientation(visible: () => boolean) {
  const { pageOrientation = 'portrait' } = useOwnPage().options
  const current = shallowRef(windowOrientation())
  const isHeldOtherwise = computed(() => current.value !== pageOrientation)
  const mayTurnPage = shallowRef(false)
  let release = () => {}

  function turn(failed: () => void): void {
    release()
    release = keepOrientation(pageOrientation, failed)
  }

  /** Many phones are locked upright, and some browsers never turn: there the page turns itself. */
  function askToTurn(): void {
    const turnPage = () => void (mayTurnPage.value = true)
    if (canTurnWindow()) turn(turnPage)
    else turnPage()
  }

  onScopeDispose(onWindowResize(() => { current.value = windowOrientation() }))
  watch(visible, isVisible => isVisible ? turn(() => showToast({ title: '横屏设置失败，请返回重试' })) : release(), { immediate: true, flush: 'sync' })
  onScopeDispose(() => release())

  const isTurned = computed(() => isHeldOtherwise.value && mayTurnPage.value)
  watch(() => visible() && isTurned.value, layDialogsAcross)
  onScopeDispose(() => layDialogsAcross(false))
  return {
    /** The device is held the other way, and the page with it. */
    needsTurn: computed(() => isHeldOtherwise.value && !mayTurnPage.value),
    /** The page has to lie across the window. */
    isTurned,
    askToTurn,
  }
}
