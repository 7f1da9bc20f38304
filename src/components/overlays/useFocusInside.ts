import { nextTick, watch } from 'vue'

/** Whoever works with a keyboard or a screen reader lands inside an overlay as it opens, and back where they were as it closes. */
export function useFocusInside(panel: () => HTMLElement | null, isOpen: () => boolean): void {
  let before: HTMLElement | null = null

  watch(isOpen, async (open) => {
    if (open) {
      const focused = document.activeElement as HTMLElement | null
      // The page as a whole has the focus anyway once nothing else has it, and giving it would cost a layout.
      before = focused === document.body ? null : focused
      await nextTick()
      // Browsers themselves heed `autofocus` only once a document.
      const wanted = panel()?.querySelector<HTMLElement>('[autofocus]') ?? panel()
      wanted?.focus({ preventScroll: true })
    }
    // A page that is covered meanwhile takes no focus, and asking would cost a layout of the new one.
    else if (!before?.closest('[inert]')) before?.focus({ preventScroll: true })
  }, { immediate: true, flush: 'post' })
}
