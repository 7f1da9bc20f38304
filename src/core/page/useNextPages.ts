import { onScopeDispose } from 'vue'
import { whenIdle } from '@/platform/idle'
import { fetchAhead } from '@/platform/pageRoutes'
import { usePageEvents } from '@/platform/usePage'

/** Fetches the pages that usually follow this one while the pupil looks at it, so that they open at once. */
export function useNextPages(...routes: string[]): void {
  const waiting = [...routes]
  let stop = () => {}
  const next = () => {
    const route = waiting.shift()
    if (!route) return
    fetchAhead(route)
    stop = whenIdle(next)
  }
  usePageEvents({
    ready: () => { stop = whenIdle(next) },
    hide: () => stop(),
  })
  onScopeDispose(() => stop())
}
