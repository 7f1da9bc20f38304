/*
 * Decides which adverts a banner shows, how much room they take and what a tap does. `useAdverts`
 * loads them once the entry is known, the viewer isn't a partner's member and the banner is
 * active. The answer is then announced, filtered by frequency and reported as seen; a tap is
 * reported before the target opens.
 */
import { computed, watch } from 'vue'
import { advertService } from '@/core/adverts'
import { useAdAudience } from '@/core/adverts/audience'
import type { AdvertItem } from '@/core/adverts/service'
import { type BannerTarget, openAdTarget } from '@/core/adverts/targets'
import { appendQuery } from '@/core/router/url'
import { analytics } from '@/core/services'
import { useAdverts } from './useAdverts'

interface BannerProps { code: string, active: boolean }

interface BannerEvents {
  /** Whether the placement has any adverts, also those that may not be shown again yet. */
  loaded(any: boolean): void
  custom(target: BannerTarget): void
}

interface BannerLimits { maxWidth: number, fillMaxWidth: boolean }

/** The place that the adverts take, in design units; the first one decides. */
export function bannerBox({ width, height }: Pick<AdvertItem, 'width' | 'height'>, { maxWidth, fillMaxWidth }: BannerLimits) {
  // Shrinks what is too wide and enlarges only with `fillMaxWidth`: 1000 within 690 gives 0.69.
  const scale = width > maxWidth || fillMaxWidth ? maxWidth / width : 1
  return { width: width * scale, ratio: width > 0 && height > 0 ? width / height : 1 }
}

export function useBanner(props: BannerProps, events: BannerEvents) {
  const { isKnown, isPartner } = useAdAudience()

  const adverts = useAdverts(props, () => isKnown.value && !isPartner.value && props.active, (offered) => {
    events.loaded(offered.length > 0)
    const allowed = advertService.filterByFrequency(offered)
    // The first advert sets the box for the rest, so without a width nothing is shown or reported.
    // The empty list still counts as an answer and isn't asked for again.
    if (!(Number(allowed[0]?.width) > 0)) return []
    report('曝光', '0')
    return allowed
  })
  watch(isPartner, () => { adverts.value = undefined })

  // Defined after the callback that uses it, which works because `useAdverts` calls that only
  // after an await.
  const report = (triggle_type: string, ad_id: string) =>
    analytics.report('banner_ads', { triggle_type, ad_code: props.code, ad_id }, { sourcePage: 'current' })

  function open(item: AdvertItem): void {
    report('点击', String(item.id))
    // Marks a copy, so the path of the loaded advert doesn't collect the query again with each
    // tap.
    const marked = item.nav_type === 'navigate' ? { ...item, nav_path: appendQuery(String(item.nav_path ?? ''), { ad_code: props.code, ad_id: item.id }) } : item
    void openAdTarget(marked, events.custom)
  }

  return {
    items: computed(() => adverts.value ?? []),
    /** Nobody knows yet whether there will be adverts. */
    isAwaited: computed(() => adverts.value === undefined && !isPartner.value),
    open,
  }
}
