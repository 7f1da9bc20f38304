import { shallowRef, watch } from 'vue'
import { advertService } from '@/core/adverts'
import type { AdvertItem } from '@/core/adverts/service'

/**
 * The adverts of a placement, asked for as soon as there is a `viewer`, and dropped if that is somebody else or nobody when they arrive.
 * Undefined until there is an answer; null if none came, so that the next showing asks again.
 */
export function useAdverts(placement: { code: string }, viewer: () => unknown, choose: (offered: AdvertItem[]) => AdvertItem[]) {
  const adverts = shallowRef<AdvertItem[] | null>()

  watch(() => !adverts.value && viewer(), async (isWanted, _, onCleanup) => {
    if (!isWanted) return
    let isLate = false
    onCleanup(() => { isLate = true })
    try {
      const offered = await advertService.load(placement.code)
      if (!isLate) adverts.value = choose(offered)
    }
    catch {
      if (!isLate) adverts.value = null
    }
  }, { immediate: true })

  return adverts
}
