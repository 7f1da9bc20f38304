import { onScopeDispose } from 'vue'
import { fetchAhead } from '@/platform/pageRoutes'
import { usePageEvents } from '@/platform/usePage'

/** Fetches the pages that usually follow this one while the pupil looks at it, so that they open at once. */
export function useNextPages(...routes: string[]): void {
  let stop = () => {}
  usePageEvents({
    ready: () => { stop = fetchAhead(routes) },
    hide: () => stop(),
  })
  onScopeDispose(() => stop())
}
