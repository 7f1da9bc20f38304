/*
 * Joins somebody else's report with its recording, which is loaded anew on each return, and with
 * sharing.
 */
import { useIsPartner } from '@/core/entry/useIsPartner'
import { usePage } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import { useMembershipStore } from '@/core/session/stores'
import { usePageShare } from '@/core/share/usePageShare'
import { createSharedReport } from './model/sharedReport'
import type { ReportKind } from './records'
import { useSharedRecording } from './sounds'
import { reportTools } from './tools'

/** Somebody else's report on its page. The view has the play bar `player`. */
export function useSharedReport(kind: ReportKind) {
  const membership = useMembershipStore()
  // `player` is assigned two lines below, since it needs the model. Calling this before then would
  // throw; afterwards a play bar that isn't mounted is simply passed over.
  const stopAudio = () => player.value?.audioPause()
  const model = usePage(() => createSharedReport(kind, { user: currentUser, stopAudio }, reportTools))
  const player = useSharedRecording(model)
  usePageShare(model.share)

  return { model, state: model.state, membership, isPartner: useIsPartner(), stopAudio }
}
