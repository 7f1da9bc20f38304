import { nextTick, watch } from 'vue'

/** Whoever works with a keyboard or a screen reader lands inside an overlay as it opens, and back where they were as it closes. */
export function useFocusInside(panel: () => HTMLElement | null, isOpen: () => boolean): void {
  let before: Element | null = null

  watch(isOpen, async (open) => {
    if (!open) return (before as HTMLElement | null)?.focus({ preventScroll: true })
    before = document.activeElement
    await nextTick()
    panel()?.focus({ preventScroll: true })
  }, { immediate: true })
}
