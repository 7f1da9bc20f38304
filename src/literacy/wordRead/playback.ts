import type { WordReadContext } from './context'

/** One sound at a time: a word that is read out, or the pupil's own reading. */
export function createPlayback({ parts, state }: WordReadContext) {
  let latest = 0

  function stop(): void {
    latest++
    parts.stopAudio()
    state.playing = ''
  }

  return {
    stop,
    start(address: string, playing: string): void {
      stop()
      const mine = latest
      state.playing = playing
      parts.play(address, () => {
        if (mine === latest) state.playing = ''
      })
    },
  }
}
