import { computed } from 'vue'
import { useRuntimeStore } from '@/core/consent/stores'
import { useLater } from '@/core/ui/useLater'

/** As long as a call may take. */
const PATIENCE = 10_000

/** Whether the place of something that hasn't arrived is still kept free, so that nothing moves under a finger when it does. Without a network it may come later. */
export function useKeptPlace(arrived: () => boolean) {
  const isLost = useLater(() => !arrived() && useRuntimeStore().isConnected, PATIENCE)
  return computed(() => !arrived() && !isLost.value)
}
