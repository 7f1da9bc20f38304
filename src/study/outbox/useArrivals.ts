import { shallowReactive, watch } from 'vue'
import type { CallPath } from '@/core/api/client'
import type { PageModel, PageStart } from '@/core/page/usePage'

/** How much work of each path the server has taken since the start. */
export const arrivals = shallowReactive<Partial<Record<CallPath, number>>>({})
export const countArrival = (path: CallPath): void => { arrivals[path] = (arrivals[path] ?? 0) + 1 }
export const arrivedOf = (paths: readonly CallPath[]): number => paths.reduce((sum, path) => sum + (arrivals[path] ?? 0), 0)

/** After hours of listening hundreds of calls arrive in a row. */
const CALM = 1000

type ListPage = PageStart & PageModel & { show(): unknown }

/**
 * Work may arrive a moment after a list was fetched that shows it: one in view is then fetched again, once nothing more arrives.
 * The page isn't hidden for that, or what the pupil has just opened there would close.
 */
export function useArrivals(page: ListPage, paths: CallPath[], refresh: () => unknown = () => page.failure ? page.retry() : page.show()): void {
  const count = () => arrivedOf(paths)
  const loading = () => !!page.state && 'loading' in page.state && !!page.state.loading
  let seen = count()
  let calm: ReturnType<typeof setTimeout> | undefined
  watch([count, loading], ([arrived, isLoading]) => {
    clearTimeout(calm)
    // An answer that is on its way may not know the work yet.
    if (isLoading || arrived === seen) return
    calm = setTimeout(() => {
      seen = arrived
      if (page.visible) refresh()
    }, CALM)
  })
}
