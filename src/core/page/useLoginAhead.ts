import { watch } from 'vue'
import { fetchAhead } from '@/platform/pageRoutes'
import { useAppStore } from '../appStore'
import { useSessionStore } from '../session/stores'

/** Fetches the login page for guests, who need it at their first tap, also where the network is gone by then. */
export function useLoginAhead(): void {
  const isGuest = () => useAppStore().bootstrapStatus === 'ready' && !useSessionStore().userInfo
  watch(isGuest, guest => guest && fetchAhead(['pages/appLogin/index']), { immediate: true })
}
