import type { PracticeContext } from './context'

/** The pupil's own recording of the last section. */
export function createPlayback(context: PracticeContext) {
  const { state, options } = context
  let latest = 0

  function stop(): void {
    latest++
    state.playing = false
    options.stopAudio()
  }

  function toggle(): void {
    const { recording } = context.reading
    if (!recording || state.phase !== 'done') return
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
