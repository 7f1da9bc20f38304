import { noteFailure, type PageFailure } from '@/core/page/loadPage'
import type { PageSession } from '@/core/page/pageSession'

interface Loaded<Content> extends PageFailure { content: Content | null, busy: boolean }

/** Loads what a page shows, once in its life: whoever comes back finds it as it was. */
export async function loadContent<Content>(state: Loaded<Content>, session: PageSession, request: () => Promise<Content>, fallback = '加载失败，请重试'): Promise<void> {
  if (state.busy || state.content) return
  const view = session.capture()
  Object.assign(state, { busy: true, failure: '' })
  try {
    const content = await request()
    if (session.valid(view)) state.content = content
  }
  catch (error) {
    if (session.valid(view)) noteFailure(state, error, fallback)
  }
  finally {
    if (session.valid(view)) state.busy = false
  }
}
