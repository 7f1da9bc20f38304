import { useTemplateRef, watch } from 'vue'
import { useMembershipStore } from '@/core/session/stores'
import { usePageShare } from '@/core/share'
import { createSharedReport } from './model/sharedReport'
import type { ReportKind } from './records'
import { useReportView } from './reportView'
import type { PlayBarHandle } from './sounds'
import { reportTools } from './tools'
import { useIsPartner } from './useReportPage'

/** Somebody else's report on its page. The view has the play bar `player`. */
export function useSharedReport(kind: ReportKind) {
  const membership = useMembershipStore()
  const player = useTemplateRef<PlayBarHandle>('player')
  const stopAudio = () => player.value?.audioPause()
  const { model, view, retry } = useReportView(() => createSharedReport(kind, { user: () => membership.effectiveUser, stopAudio }, reportTools))
  const { state } = model
  usePageShare(model.share)

  // Whoever comes back hears the recording from its start again.
  watch([() => state.audioUrl, () => state.visible, player], () => {
    if (state.audioUrl && state.visible) player.value?.getAudioUrl(state.audioUrl)
  }, { flush: 'post' })

  return { model, state, view, retry, membership, isPmwq: useIsPartner(), stopAudio }
}
