import { showToast } from '@/platform/dialogs'
import { messageOf } from '../messageOf'
import type { PageSession } from './pageSession'

/** What a page loads first. Why it didn't come is told, and stays on the page until it is tried again. */
export async function loadPage(
  state: { loading: boolean, failure: string },
  session: PageSession,
  load: (isWanted: () => boolean) => Promise<void>,
  fallback = '请求失败',
  icon?: 'error',
): Promise<void> {
  if (state.loading) return
  const view = session.capture()
  const isWanted = () => session.valid(view)
  Object.assign(state, { loading: true, failure: '' })
  try {
    await load(isWanted)
  }
  catch (error) {
    if (!isWanted()) return
    state.failure = messageOf(error, fallback)
    showToast({ title: state.failure, icon })
  }
  finally {
    if (isWanted()) state.loading = false
  }
}
