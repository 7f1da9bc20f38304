import { loadQuietly, type PageFailure } from '@/core/page/loadPage'
import type { PageSession } from '@/core/page/pageSession'

interface Loaded<Content> extends PageFailure { content: Content | null, loading: boolean }

/** Loads what a page shows, once in its life: whoever comes back finds it as it was. */
export async function loadContent<Content>(state: Loaded<Content>, session: PageSession, request: () => Promise<Content>, fallback = '加载失败，请重试'): Promise<void> {
  if (state.content) return
  await loadQuietly(state, session, async (isWanted) => {
    const content = await request()
    if (isWanted()) state.content = content
  }, fallback)
}
