import { ref } from 'vue'
import { decodeQuery } from '@/core/router/url'
import type { Page } from '@/platform/page'
import { usePageEvents } from '@/platform/usePage'

type Query = Record<string, string>

/**
 * For the empty pages that only lead on, once, as soon as they are open.
 * `follow` answers false when that fails; `otherwise` may then lead elsewhere, and answers in the same way.
 */
export function useLink(follow: (query: Query, page: Page) => Promise<boolean>, otherwise: () => boolean | Promise<boolean> = () => false) {
  /** The next page didn't come, perhaps for want of a network. */
  const isStuck = ref(false)
  let alive = true
  const page = usePageEvents({
    load: go,
    unload() {
      alive = false
    },
  })

  async function go(query: Query = page.query): Promise<void> {
    isStuck.value = false
    const isOpen = await follow(decodeQuery(query), page) || !alive || await otherwise()
    isStuck.value = !isOpen && alive
  }

  return { isStuck, again: () => go() }
}
