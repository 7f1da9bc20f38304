/*
 * Offers the adverts of a floating placement to a known pupil who isn't a partner's member, until
 * the placement is closed. A change of pupil drops the list, which makes `useAdverts` ask again.
 */
import { computed, watch } from 'vue'
import { advertService, ClosedAdCodes } from '@/core/adverts'
import { useAdAudience } from '@/core/adverts/audience'
import type { AdvertItem } from '@/core/adverts/service'
import { type BannerTarget, openAdTarget } from '@/core/adverts/targets'
import { useAdverts } from './useAdverts'

interface FloatingAdProps { code: string, active: boolean }

export function useFloatingAd(props: FloatingAdProps, openCustom: (target: BannerTarget) => void) {
  const { userId, associationId, isKnown, isPartner } = useAdAudience()
  // A key rather than a flag: going straight from one pupil to another also changes it, which
  // marks an open request as late.
  const pupil = computed(() => isKnown.value && !isPartner.value && userId.value ? `${userId.value}:${associationId.value}` : '')
  const isClosed = () => ClosedAdCodes.has(props.code)

  const adverts = useAdverts(props, () => props.active && !isClosed() && pupil.value, offered => advertService.filterByFrequency(offered))
  watch(pupil, () => { adverts.value = undefined })

  return {
    items: computed(() => isClosed() ? [] : adverts.value ?? []),
    open: (item: AdvertItem) => void (props.active && openAdTarget(item, openCustom)),
    /** The whole placement, on every page. */
    close: () => void ClosedAdCodes.add(props.code),
  }
}
