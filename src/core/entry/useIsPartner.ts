import { computed, type ComputedRef } from 'vue'
import { useMembershipStore } from '../session/stores'
import { isPartnerChannelMember, useDistributionStore } from './distribution'

/** Whether a partner pays for the pupil, who then sees no points, adverts or groups of ours. */
export function useIsPartner(): ComputedRef<boolean> {
  const distribution = useDistributionStore()
  const membership = useMembershipStore()
  return computed(() => isPartnerChannelMember(distribution.assocDistributor, membership.effectiveUser))
}
