import { computed } from 'vue'
import { isPartnerChannelMember, useDistributionStore } from '../entry/distribution'
import { useIsEntryKnown } from '../entry/useIsEntryKnown'
import { useMembershipStore } from '../session/stores'

/** Who looks at the adverts. */
export function useAdAudience() {
  const distribution = useDistributionStore()
  const membership = useMembershipStore()
  return {
    userId: computed(() => membership.serverUser?.userid),
    associationId: computed(() => distribution.assocDistributor?.id),
    /** Whether a partner pays, whose pupils see no adverts, is only known once the entry has been processed. */
    isKnown: useIsEntryKnown(),
    isPartner: computed(() => isPartnerChannelMember(distribution.assocDistributor, membership.serverUser)),
  }
}
