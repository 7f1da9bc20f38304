import { onScopeDispose } from 'vue'
import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'

/** Plays short clips, one at a time. `failed` receives a text for the pupil. */
export function createClipPlayer(failed: (message: string) => void, createPlayer = createAudioContext) {
  let player: AudioPlayer | undefined
  let finished = () => {}

  function finish(): void {
    const tell = finished
    finished = () => {}
    tell()
  }

  function prepare(): AudioPlayer {
    const created = createPlayer()
    created.on('ended', finish)
    created.on('stop', finish)
    created.onError(({ errMsg }) => {
      finish()
      failed(errMsg || '播放失败')
    })
    return created
  }

  return {
    /** `done` is told once: at the clip's end, when it fails, or when another one takes its place. */
    play(address: string, done = () => {}): void {
      finish()
      // The same player again: an iPhone only lets sound by itself what a tap has started once.
      player ??= prepare()
      finished = done
      player.src = address
      player.play()
    },
    stop(): void {
      player?.stop()
    },
    destroy(): void {
      player?.destroy()
      player = undefined
      finish()
    },
  }
}

/** The clips of a view. What goes wrong is told while the view is seen. */
export function useClips(isSeen: () => boolean) {
  const clips = createClipPlayer((title) => {
    if (isSeen()) showToast({ title })
  })
  onScopeDispose(clips.destroy)
  return clips
}
