import { computed, type ComputedRef } from 'vue'
import { useMembershipStore } from '../session/stores'
import { isPartnerChannelMember, useDistributionStore } from './distribution'

/** Whether the pupil belongs to a partner, who shows no points, adverts or groups of ours. */
export function useIsPartner(): ComputedRef<boolean> {
  const distribution = useDistributionStore()
  const membership = useMembershipStore()
  return computed(() => isPartnerChannelMember(distribution.assocDistributor, membership.effectiveUser))
}
