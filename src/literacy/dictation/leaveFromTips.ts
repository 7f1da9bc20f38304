import { goBack } from '@/core/router/router'

/** Whoever closes the tips doesn't want to begin: the page goes. If it can't, the tips come back. */
export async function leaveFromTips(state: { tips: boolean }, isCurrent: () => boolean): Promise<void> {
  state.tips = false
  const { status } = await goBack()
  if (status === 'failed' && isCurrent()) state.tips = true
}
