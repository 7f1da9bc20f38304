import { nextTick, watch } from 'vue'

/** Whoever works with a keyboard or a screen reader lands inside an overlay as it opens, and back where they were as it closes. */
export function useFocusInside(panel: () => HTMLElement | null, isOpen: () => boolean): void {
  let before: HTMLElement | null = null

  watch(isOpen, async (open) => {
    if (open) {
      before = document.activeElement as HTMLElement | null
      await nextTick()
      panel()?.focus({ preventScroll: true })
    }
    // A page that is covered meanwhile takes no focus, and asking would cost a layout of the new one.
    else if (!before?.closest('[inert]')) before?.focus({ preventScroll: true })
  }, { immediate: true, flush: 'post' })
}
