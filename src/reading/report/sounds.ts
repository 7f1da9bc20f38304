import { type Ref, shallowRef, useTemplateRef, watch } from 'vue'
import { useTimer } from '@/core/ui/useTimer'
import type { ReportState } from './model/state'

/** What the pages use of a play bar. */
export interface PlayBarHandle {
  getAudioUrl(url: string): void
  togglePlay(): void
  audioPause(): void
  isPlaying(): boolean
}

type PlayBarRef = Readonly<Ref<PlayBarHandle | null>>

/** The model of a report's page. */
interface SoundingReport {
  readonly visible: boolean
  state: Pick<ReportState, 'audioUrl' | 'loading' | 'tipUrl'>
}

const TIP_DELAY = 500
const TIP_PATIENCE = 3000

/** The recording is loaded, once for each report; whoever comes back to the page finds it where it was. */
function useRecording(page: SoundingReport, player: PlayBarRef): void {
  const { state } = page
  let known: { url: string, player: PlayBarHandle } | undefined
  watch([() => state.audioUrl, () => page.visible, () => state.loading, player], () => {
    const url = state.audioUrl
    // Without a report, somebody else's is coming: the same address is a new recording then.
    if (!url) known = undefined
    if (!url || !page.visible || state.loading || !player.value) return
    if (known?.url === url && known.player === player.value) return
    known = { url, player: player.value }
    player.value.getAudioUrl(url)
  }, { flush: 'post' })
}

/** Somebody else's recording begins anew whenever the viewer comes back to it. */
export function useSharedRecording(page: { readonly visible: boolean, state: { audioUrl: string } }): PlayBarRef {
  const { state } = page
  const player = useTemplateRef<PlayBarHandle>('player')
  watch([() => state.audioUrl, () => page.visible, player], () => {
    if (state.audioUrl && page.visible) player.value?.getAudioUrl(state.audioUrl)
  }, { flush: 'post' })
  return player
}

/** The recording of a report and a spoken tip, which comes first. Without others they sound in the play bars `player` and `tips` of the view. */
export function useReportSounds(
  page: SoundingReport,
  player: PlayBarRef = useTemplateRef<PlayBarHandle>('player'),
  tips: PlayBarRef = useTemplateRef<PlayBarHandle>('tips'),
) {
  const { state } = page
  /** Until the tip is over, the recording doesn't begin by itself. */
  const isTipDue = shallowRef(false)
  const timer = useTimer()

  useRecording(page, player)
  watch(() => state.tipUrl, (url) => { isTipDue.value = !!url }, { flush: 'sync' })
  watch([() => state.tipUrl, () => page.visible, tips], () => {
    timer.stop()
    if (!state.tipUrl || !page.visible || !tips.value) return
    tips.value.getAudioUrl(state.tipUrl)
    timer.start(giveTip, TIP_DELAY)
  }, { flush: 'post' })

  function giveTip(): void {
    // The pupil was quicker, and wants to hear the recording.
    if (player.value?.isPlaying()) return void (isTipDue.value = false)
    tips.value?.togglePlay()
    // A tip that can't be loaded never ends.
    timer.start(playRecording, TIP_PATIENCE)
  }

  function playRecording(): void {
    if (!isTipDue.value) return
    isTipDue.value = false
    if (page.visible && state.audioUrl && !player.value?.isPlaying()) player.value?.togglePlay()
  }

  return {
    isTipDue,
    /** A sound without a length has come to its end. */
    tipMoved({ duration }: { duration: number }): void {
      if (duration) timer.stop()
      else playRecording()
    },
    stopAudio(): void {
      timer.stop()
      isTipDue.value = false
      player.value?.audioPause()
      tips.value?.audioPause()
    },
  }
}
