import { checkLoginForPage, resumePendingRoute } from '../router/login'
import { appRouter, type NavigationResult } from '../router/router'
import { auth, privacyGate } from '../services'

/**
 * Opens what the pupil wanted before signing in. The router swallows a move that equals the one just before,
 * which would leave the pupil on a login page that has done its work: such a move is asked for again.
 */
export async function openLoginTarget(): Promise<NavigationResult> {
  const result = await resumePendingRoute()
  if (result.status !== 'deduplicated') return result
  return appRouter.navigate('redirectTo', { url: result.url }, { repeatable: true })
}

/**
 * Whether there is no need to sign in: a login page that is loaded again may belong to a pupil, and the browser may still know one
 * where only a lost answer has made a guest of them.
 */
export async function findSession(): Promise<boolean> {
  // The browser has thrown away the agreement, too, with which every login begins.
  if (await auth.recover()) privacyGate.authorize()
  if (auth.storedUser) return true
  // Somebody has left the login meanwhile, for a page that waits for a pupil.
  checkLoginForPage()
  return false
}
