import { analytics, reporter } from '@/core/services'
import { useMembershipStore } from '@/core/session/stores'
import { showToast } from '@/platform/dialogs'
import { teachApi } from '@/study/classes'
import { microphonePermission } from '@/study/permission'
import { planCompletion } from '@/study/plans'
import { createSpeechEngine } from '@/study/speech'
import { type PracticeMode, practiceModes } from './modes'
import { useNetworkNotice } from './networkNotice'
import type { PracticeOptions } from './options'
import { createRecordingPlayer } from './ownRecording'

interface PageTraits {
  mode: PracticeMode
  /** Its route, as the error log names it. */
  page: string
  isShown(): boolean
  /** How long the notice of a weak network stays. */
  noticeDuration: number
}

/** What the pages that practise bring to it in the same way. For use while a page is being set up. */
export function usePracticeTools({ mode, page, isShown, noticeDuration }: PageTraits) {
  const notice = useNetworkNotice(practiceModes[mode], isShown, noticeDuration)
  const player = createRecordingPlayer((title) => {
    // Reciting, the button alone tells that the recording stopped.
    if (mode === 'read' && isShown()) showToast({ title })
  })
  const origin = () => ({ userid: useMembershipStore().effectiveUser?.userid, page, scene: 'soe' as const })

  const options = {
    mode,
    permission: () => microphonePermission.ensure(),
    engine: createSpeechEngine,
    now: Date.now,
    submitHomework: body => teachApi.submitHomework(body),
    submitLevelTask: body => teachApi.submitLevelTask(body),
    vacationLegacy: (task, recordId, score) => planCompletion.completeLegacy(task, recordId, score),
    play: player.play,
    stopAudio: player.stop,
    warning: () => void notice.check(),
    track: (event, data) => void analytics.report(event, data, { sourcePage: 'current' }),
    report: (error, data) => void reporter.report({ ...origin(), error, data }),
    warnEngine: (status, message) => void reporter.report({ ...origin(), error: { status, message, from: 'warningCallback' }, level: 'warn' }),
  } satisfies Partial<PracticeOptions>

  return { notice, options }
}
