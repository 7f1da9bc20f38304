import { onScopeDispose, readonly, shallowRef, watch } from 'vue'

/**
 * Offers a newer version of the app whenever `wanted` becomes true; what is still under way ends when it turns false.
 * Tells when the question is out of the way; it stays in the way of a pupil who chose to update.
 */
export function useUpdatePrompt(wanted: () => boolean, canPrompt: () => boolean) {
  const isSettled = shallowRef(false)
  let turn = 0
  let cancel = () => {}

  function stop(): number {
    isSettled.value = false
    cancel()
    cancel = () => {}
    return ++turn
  }

  watch(wanted, async (now) => {
    const mine = stop()
    if (!now) return
    const current = () => mine === turn && wanted()
    // Most showings end without a question, so this is not part of the first download.
    const update = await import('@/core/update/prompt').catch(() => null)
    if (!current()) return
    cancel = update?.cancelUpdateCheck ?? cancel
    const accepted = await update?.promptAppUpdate(wanted, { canPrompt })
    if (current()) isSettled.value = !accepted
  }, { immediate: true })
  onScopeDispose(stop)
  return readonly(isSettled)
}
