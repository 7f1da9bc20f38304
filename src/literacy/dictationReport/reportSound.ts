import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'

/** One sound at a time, which is gone once it is stopped. */
export function createReportSound() {
  let player: AudioPlayer | null = null

  function stop(): void {
    player?.destroy()
    player = null
  }

  return {
    stop,
    play(address: string): void {
      stop()
      player = createAudioContext()
      player.onError(() => showToast({ title: '播放失败' }))
      player.src = address
      player.play()
    },
  }
}
