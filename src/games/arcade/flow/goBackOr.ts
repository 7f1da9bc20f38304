import { goBack, navigate, type NavigationOptions } from '@/core/router/router'
import { pageStack } from '@/platform/pages'

/** Back to where the pupil came from. Whoever came by a shared card has no such place and goes to `otherwise`. */
export async function goBackOr(otherwise: NavigationOptions): Promise<void> {
  const isBack = pageStack.value.length > 1 && (await goBack()).status !== 'failed'
  if (!isBack) await navigate('redirectTo', otherwise)
}
