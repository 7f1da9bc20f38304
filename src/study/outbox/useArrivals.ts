import { watch } from 'vue'
import type { PageStart } from '@/core/page/usePage'
import { arrivals } from '.'

/** Work may arrive a moment after a list was fetched that shows it: one in view is then fetched again. */
export function useArrivals(page: PageStart, paths: string[], refresh: () => unknown = page.retry): void {
  watch(() => paths.map(path => arrivals[path]), () => page.visible && refresh())
}
