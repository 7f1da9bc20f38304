import { computed } from 'vue'
import { useIsEntryKnown } from '@/core/entry/useIsEntryKnown'
import { useIsPartner } from '@/core/entry/useIsPartner'
import { currentUser } from '@/core/session/currentUser'

/** Whether the viewer may report a mistake in the content; partners have a customer service of their own. */
export function useContentFeedback() {
  const isKnown = useIsEntryKnown()
  const isPartner = useIsPartner()
  return computed(() => !!currentUser()?.userid && isKnown.value && !isPartner.value)
}
