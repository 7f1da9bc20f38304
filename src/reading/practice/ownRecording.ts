/*
 * Plays one recording at a time through a fresh audio player. `play` destroys the previous player
 * first, and `ended` follows an end, a stop or an error alike.
 */
import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'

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
    // `ended` runs before `failed`, so the playing state is settled when the message appears.
    player.onError(({ errMsg }) => {
      ended()
      failed(errMsg || '录音播放失败')
    })
    player.src = address
    player.play()
  }

  return { play, stop }
}
