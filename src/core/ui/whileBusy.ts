import { showToast } from '@/platform/dialogs'
import { messageOf } from '../messageOf'
import type { PageSession } from '../page/pageSession'

/**
 * Does what a tap has asked for, one thing at a time. The state's `flag` stands until it is done or the page is hidden;
 * what goes wrong is told while the pupil still waits for it.
 */
export async function whileBusy<Flag extends string>(
  state: Record<Flag, boolean>,
  flag: Flag,
  session: PageSession,
  task: (isWanted: () => boolean) => Promise<unknown>,
  fallback: string,
): Promise<void> {
  if (state[flag] || !session.visible) return
  const view = session.capture()
  const isWanted = () => session.valid(view)
  const end = session.during(() => { state[flag] = false })
  state[flag] = true
  try {
    await task(isWanted)
  }
  catch (error) {
    if (isWanted()) showToast({ title: messageOf(error, fallback) })
  }
  finally {
    end()
  }
}
