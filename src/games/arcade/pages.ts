import { goBack, navigate, type NavigationOptions } from '@/core/router/router'
import { pageStack } from '@/platform/pages'
import { GAME_HALL, hallBook } from '../shared/hall'

export const gamePage = (name: string): string => `/pkgGame/pages/${name}/index`

/** Back to where the pupil came from. Whoever came by a shared card has no such place and goes to `otherwise`. */
export async function goBackOr(otherwise: NavigationOptions): Promise<void> {
  const isBack = pageStack.value.length > 1 && (await goBack()).status !== 'failed'
  if (!isBack) await navigate('redirectTo', otherwise)
}

/** Out of a game that the pupil has given up. */
export const leaveGame = (book_id: string): void =>
  void (pageStack.value.length > 1 ? goBack() : navigate('reLaunch', { url: GAME_HALL, params: hallBook({ book_id }) }))
