import { computed } from 'vue'
import { useAppStore } from '@/core/appStore'
import { isPartnerChannelMember, PARTNER_GROUP, useDistributionStore } from '@/core/entry/distribution'
import { useIsEntryKnown } from '@/core/entry/useIsEntryKnown'
import { expectedUser } from '@/core/session/currentUser'

export type HomeAudience = ReturnType<typeof useHomeAudience>

/** The channel of pupils who came by no distributor. */
export const OWN_CHANNEL = 'dalvo'

const anyPartner = { channel_group: PARTNER_GROUP }

/** For whom the home page is: everything that it shows depends on them. */
export function useHomeAudience() {
  const entry = useDistributionStore()
  const user = computed(expectedUser)
  const isEntryKnown = useIsEntryKnown()
  const channel = computed(() => entry.assocDistributor?.channel ?? '')
  return {
    user,
    ready: computed(() => user.value ? isEntryKnown.value : useAppStore().bootstrapStatus === 'ready'),
    /** A partner pays for this pupil, or may do so: until the entry is known every member counts as a partner's, and guests always do. */
    isPartner: computed(() => !user.value || isPartnerChannelMember(isEntryKnown.value ? entry.assocDistributor : anyPartner, user.value)),
    channel,
    /** Adverts are chosen for this pupil and channel. */
    adContext: computed(() => `${user.value?.userid}:${channel.value}`),
  }
}
