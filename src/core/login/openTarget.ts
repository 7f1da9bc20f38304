import { resumePendingRoute } from '../router/login'
import { appRouter, type NavigationResult } from '../router/router'

/**
 * Opens what the pupil wanted before signing in. The router swallows a move that equals the one just before,
 * which would leave the pupil on a login page that has done its work: such a move is asked for again.
 */
export async function openLoginTarget(): Promise<NavigationResult> {
  const result = await resumePendingRoute()
  if (result.status !== 'deduplicated') return result
  return appRouter.navigate('redirectTo', { url: result.url }, { repeatable: true })
}
