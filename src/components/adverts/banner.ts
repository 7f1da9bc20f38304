import { onScopeDispose, shallowRef, watch } from 'vue'
import { advertService } from '@/core/adverts'
import { useAdAudience } from '@/core/adverts/audience'
import type { AdvertItem } from '@/core/adverts/service'
import { type BannerTarget, openAdTarget } from '@/core/adverts/targets'
import { showFollowAccountModal } from '@/core/external/dialogs'
import { CustomerGroupResolver } from '@/core/external/studyGroups'
import { appendQuery } from '@/core/router/url'
import { analytics } from '@/core/services'

interface BannerProps { code: string, active: boolean }

interface BannerEvents {
  /** Whether the placement has any adverts, also those that may not be shown again yet. */
  loaded(any: boolean): void
  custom(target: BannerTarget): void
}

/** The target that an advert hands to its page. */
export const targetOf = ({ nav_path, nav_appid }: AdvertItem): BannerTarget => ({ path: String(nav_path ?? ''), appid: String(nav_appid ?? '') })

interface BannerLimits { maxWidth: number, fillMaxWidth: boolean }

/** The place that the adverts take, in design units; the first one decides. */
export function bannerBox({ width, height }: Pick<AdvertItem, 'width' | 'height'>, { maxWidth, fillMaxWidth }: BannerLimits) {
  const scale = width > maxWidth || fillMaxWidth ? maxWidth / width : 1
  return { width: width * scale, ratio: width > 0 && height > 0 ? width / height : 1 }
}

export function useBanner(props: BannerProps, events: BannerEvents) {
  const { isKnown, isPartner } = useAdAudience()
  const items = shallowRef<AdvertItem[]>([])
  const groupLink = shallowRef('')
  /** Nobody knows yet whether there will be adverts. */
  const isAwaited = shallowRef(true)
  let loading = false
  let done = false
  let alive = true
  onScopeDispose(() => { alive = false })

  const isWanted = () => alive && props.active && !isPartner.value

  async function load(): Promise<void> {
    if (loading || done || !isKnown.value || !isWanted()) return
    loading = true
    try {
      const offered = await advertService.load(props.code)
      if (!isWanted()) return
      events.loaded(offered.length > 0)
      const allowed = advertService.filterByFrequency(offered)
      done = true
      if (!(Number(allowed[0]?.width) > 0)) return
      items.value = allowed
      report('曝光', '0')
      if (allowed.some(item => item.nav_type === 'group_chat')) groupLink.value = await CustomerGroupResolver.query()
    }
    catch {
      // Without an answer the place stays empty, and the next showing asks again.
    }
    finally {
      loading = isAwaited.value = false
    }
  }

  const report = (triggle_type: string, ad_id: string) =>
    analytics.report('banner_ads', { triggle_type, ad_code: props.code, ad_id }, { sourcePage: 'current' })

  function open(item: AdvertItem): void {
    report('点击', String(item.id))
    // Its own button opens the group.
    if (item.nav_type === 'group_chat') return
    if (item.nav_type === 'follow_official') return showFollowAccountModal()
    if (item.nav_type === 'custom') return events.custom(targetOf(item))
    const marked = item.nav_type === 'navigate' ? { ...item, nav_path: appendQuery(String(item.nav_path ?? ''), { ad_code: props.code, ad_id: item.id }) } : item
    void openAdTarget(marked)
  }

  watch(isPartner, (partner) => {
    if (!partner) return
    items.value = []
    done = isAwaited.value = false
  }, { immediate: true })
  watch([isKnown, isPartner, () => props.active], load, { immediate: true })

  return { items, groupLink, isAwaited, open }
}
