import { useSessionStore } from '@/core/session/stores'

/**
 * Runs a page's first load as soon as a session is known, which may be long before the app has started completely.
 * `isWanted` is asked after the wait.
 */
export async function runAfterSession(bootstrap: Promise<unknown>, task: () => unknown, isWanted: () => boolean): Promise<void> {
  const { token, userInfo } = useSessionStore()
  bootstrap.catch(() => {})
  if (!token || !userInfo) await bootstrap
  if (isWanted()) await task()
}
