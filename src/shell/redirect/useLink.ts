import { decodeQuery } from '@/core/router/url'
import type { Page } from '@/platform/page'
import { usePageEvents } from '@/platform/usePage'

type Query = Record<string, string>

/**
 * For the empty pages that only lead on, once, as soon as they are open.
 * `follow` answers false for a broken link; `broken` acts on it while the page is still there.
 */
export function useLink(follow: (query: Query, page: Page) => Promise<boolean>, broken: () => void = () => {}): void {
  let alive = true
  const page = usePageEvents({
    async load(query) {
      if (!await follow(decodeQuery(query), page) && alive) broken()
    },
    unload() {
      alive = false
    },
  })
}
