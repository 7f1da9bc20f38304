import { onScopeDispose, watch } from 'vue'

/** Offers a newer version of the app whenever `wanted` becomes true; what is still under way ends when it turns false. */
export function useUpdatePrompt(wanted: () => boolean, canPrompt: () => boolean): void {
  let cancel = () => {}
  const stop = () => {
    cancel()
    cancel = () => {}
  }
  watch(wanted, async (now) => {
    stop()
    if (!now) return
    // Most showings end without a question, so this is not part of the first download.
    const { promptAppUpdate, cancelUpdateCheck } = await import('@/core/update')
    if (!wanted()) return
    cancel = cancelUpdateCheck
    await promptAppUpdate(wanted, { canPrompt })
  }, { immediate: true })
  onScopeDispose(stop)
}
