import { watch } from 'vue'

/**
 * Brings the chosen tab of a sheet into view, with the one before it, for the way back: whenever another one is chosen, and whenever
 * the sheet opens. While it is closed, none is chosen: -1.
 */
export function useTabInView(row: () => HTMLElement | null, chosen: () => number): void {
  watch(chosen, (place) => {
    const tabs = row()?.children as HTMLCollectionOf<HTMLElement> | undefined
    const before = tabs?.[Math.max(0, place - 1)]
    if (place >= 0 && before) row()!.scrollTo({ left: before.offsetLeft - tabs[0]!.offsetLeft, behavior: 'smooth' })
  }, { flush: 'post' })
}
