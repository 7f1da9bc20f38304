import { shallowRef, watch } from 'vue'
import { useRuntimeStore } from '@/core/consent/stores'
import { useTimer } from '@/core/ui/useTimer'
import { getNetworkType } from '@/platform/device'
import type { ModeTexts } from './modes'

/** Says for a moment that the network is weak. For use while a page is being set up. */
export function useNetworkNotice({ word }: ModeTexts, isShown: () => boolean, duration: number) {
  const text = shallowRef('')
  const runtime = useRuntimeStore()
  const timer = useTimer()

  function clear(): void {
    timer.stop()
    text.value = ''
  }

  function showFor(isWeak: boolean): void {
    if (!isWeak || !isShown()) return
    text.value = `当前网络状况不佳，可能会影响${word}得分`
    timer.start(clear, duration)
  }

  /** At the start of a reading a slow network counts, too. */
  async function check(): Promise<void> {
    const { networkType } = await getNetworkType()
    showFor(['2g', '3g', 'none'].includes(networkType))
  }

  watch(() => [runtime.isConnected, runtime.networkType] as const, ([isConnected, type]) => showFor(!isConnected || type === '2g' || type === 'none'))
  return { text, check, clear }
}
