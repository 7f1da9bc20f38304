import { computed } from 'vue'
import { isPartnerChannelMember, useDistributionStore } from '@/core/entry/distribution'
import { useMembershipStore } from '@/core/session/stores'

/** Whether the viewer may report a mistake in the content; partners have a customer service of their own. */
export function useContentFeedback() {
  const distribution = useDistributionStore()
  const membership = useMembershipStore()
  return computed(() => !!membership.effectiveUser?.userid
    && ['ready', 'error'].includes(distribution.status)
    && !isPartnerChannelMember(distribution.assocDistributor, membership.effectiveUser))
}
