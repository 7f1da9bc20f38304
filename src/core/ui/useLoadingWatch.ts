import { onScopeDispose, watch } from 'vue'
import { useLoadingToast } from './useLoadingToast'

interface LoadingState {
  active: boolean
  busy: boolean
  title?: string
  /** False where the page can be used meanwhile. */
  mask?: boolean
}

/** Shows the loading indicator while the source is active and busy. For use while a component is being set up. */
export function useLoadingWatch(source: () => LoadingState): () => void {
  const toast = useLoadingToast()
  const unwatch = watch(source, ({ active, busy, title = '加载中', mask }) => {
    if (active && busy) toast.show(title, mask)
    else toast.clear()
  }, { immediate: true, flush: 'sync' })

  function stop(): void {
    unwatch()
    toast.clear()
  }
  onScopeDispose(stop)
  return stop
}
