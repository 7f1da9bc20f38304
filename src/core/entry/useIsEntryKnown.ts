import { type ShallowRef, shallowRef, watch } from 'vue'
import { expectedUser } from '../session/currentUser'
import { useDistributionStore } from './distribution'

/** Whether it has turned out through whom the pupil came. Each return to the app asks anew; what was known of this pupil holds meanwhile. */
export function useIsEntryKnown(): Readonly<ShallowRef<boolean>> {
  const entry = useDistributionStore()
  const isKnown = shallowRef(false)
  watch(() => String(expectedUser()?.userid), () => { isKnown.value = false }, { flush: 'sync' })
  watch(() => entry.status, (status) => {
    if (status !== 'loading') isKnown.value = status !== 'idle'
  }, { immediate: true, flush: 'sync' })
  return isKnown
}
