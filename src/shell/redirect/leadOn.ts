import { isLoginOpen, requireLogin } from '@/core/router/login'
import { appRouter, type PageMove } from '@/core/router/router'
import { auth } from '@/core/services'
import type { QueryValues } from '@/core/router/url'

/** Nobody is signed in, and the login page is there already: what fails now fails for want of a login. */
export const isLoginAsked = (): boolean => !auth.storedUser && isLoginOpen()

/** Opens the page behind a link. False when the link is broken; a page that only wants a login first is not. */
export async function leadOn(type: PageMove, url: string, params?: QueryValues): Promise<boolean> {
  // Repeatable: the empty page that leads on must not be left standing.
  const result = await appRouter.navigate(type, { url, params }, { repeatable: true })
  if (result.status !== 'failed') return true
  if (!isLoginAsked()) return false
  // Alone: that empty page may lie below the login, and the way back mustn't end on it.
  requireLogin({ type: 'reLaunch', url: result.url })
  return true
}

export const openHome = () => leadOn('reLaunch', '/pages/index/index')
