import { useIsPartner } from '@/core/entry/useIsPartner'
import { currentUser } from '@/core/session/currentUser'
import { useMembershipStore } from '@/core/session/stores'
import { usePageShare } from '@/core/share/usePageShare'
import { createSharedReport } from './model/sharedReport'
import type { ReportKind } from './records'
import { useReportView } from './reportView'
import { useSharedRecording } from './sounds'
import { reportTools } from './tools'

/** Somebody else's report on its page. The view has the play bar `player`. */
export function useSharedReport(kind: ReportKind) {
  const membership = useMembershipStore()
  const stopAudio = () => player.value?.audioPause()
  const { model, view } = useReportView(() => createSharedReport(kind, { user: currentUser, stopAudio }, reportTools))
  const player = useSharedRecording(model)
  usePageShare(model.share)

  return { model, state: model.state, view, membership, isPmwq: useIsPartner(), stopAudio }
}
