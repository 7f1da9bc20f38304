import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { advertService, ClosedAdCodes } from '@/core/adverts'
import { useAdAudience } from '@/core/adverts/audience'
import type { AdvertItem } from '@/core/adverts/service'
import { type BannerTarget, openAdTarget } from '@/core/adverts/targets'
import { showFollowAccountModal } from '@/core/external/dialogs'
import { CustomerGroupResolver } from '@/core/external/studyGroups'
import { targetOf } from './banner'

interface FloatingAdProps { code: string, active: boolean }

export function useFloatingAd(props: FloatingAdProps, openCustom: (target: BannerTarget) => void) {
  const { userId, associationId, isKnown, isPartner } = useAdAudience()
  const loaded = shallowRef<AdvertItem[]>([])
  const groupLink = shallowRef('')
  let loading = false
  let done = false
  let alive = true
  /** Answers to questions of an earlier generation come too late. */
  let generation = 0

  async function load(): Promise<void> {
    const id = userId.value
    const started = generation
    const isWanted = () => alive && generation === started && props.active && !isPartner.value && userId.value === id && !ClosedAdCodes.has(props.code)
    if (!id || loading || done || !isKnown.value || !isWanted()) return
    loading = true
    try {
      const offered = await advertService.load(props.code)
      if (!isWanted()) return
      loaded.value = advertService.filterByFrequency(offered)
      done = true
      if (!loaded.value.some(item => item.nav_type === 'group_chat')) return
      const link = await CustomerGroupResolver.query()
      if (isWanted()) groupLink.value = link
    }
    catch {
      // Without an answer nothing floats.
    }
    finally {
      loading = false
      if (alive && props.active && generation !== started) void load()
    }
  }

  function reset(): void {
    generation++
    done = false
    loaded.value = []
    groupLink.value = ''
    void load()
  }

  function open(item: AdvertItem): void {
    if (!props.active || item.nav_type === 'group_chat') return
    if (item.nav_type === 'follow_official') showFollowAccountModal()
    else if (item.nav_type === 'custom') openCustom(targetOf(item))
    else void openAdTarget(item)
  }

  watch([userId, associationId, isKnown, isPartner], reset, { immediate: true })
  watch(() => props.active, (active) => {
    if (active) void load()
    else generation++
  })
  onScopeDispose(() => {
    alive = false
    generation++
  })

  return {
    items: computed(() => ClosedAdCodes.has(props.code) ? [] : loaded.value),
    groupLink,
    open,
    /** The whole placement, on every page. */
    close: () => void ClosedAdCodes.add(props.code),
  }
}
