import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'
import type { PracticeContext } from './context'

/** The pupil's own recording of the last section, as the practice starts and stops it. */
export function createPlayback({ state, options }: PracticeContext, sound: () => string | undefined) {
  let latest = 0

  function stop(): void {
    latest++
    state.playing = false
    options.stopAudio()
  }

  function toggle(): void {
    const recording = sound()
    if (!recording) return
    if (state.playing) return stop()
    // A player that was replaced may still tell of its end.
    const mine = ++latest
    state.playing = true
    options.play(recording, () => {
      if (mine === latest) state.playing = false
    })
  }

  return { stop, toggle }
}

/** Plays the pupil's recordings, one at a time. */
export function createRecordingPlayer(failed: (message: string) => void = () => {}) {
  let player: AudioPlayer | undefined

  function stop(): void {
    player?.destroy()
    player = undefined
  }

  function play(address: string, ended: () => void): void {
    stop()
    player = createAudioContext()
    player.on('ended', ended)
    player.on('stop', ended)
    player.onError(({ errMsg }) => {
      ended()
      failed(errMsg || '录音播放失败')
    })
    player.src = address
    player.play()
  }

  return { play, stop }
}
