import { computed, type ComputedRef } from 'vue'
import { expectedUser } from '../session/currentUser'
import { useDistributionStore } from './distribution'

/** Whether it has turned out through whom the pupil came. Each return to the app asks anew; what was known of this pupil holds meanwhile. */
export function useIsEntryKnown(): ComputedRef<boolean> {
  const entry = useDistributionStore()
  return computed(() => entry.knownFor === String(expectedUser()?.userid))
}
