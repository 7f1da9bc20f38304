import { shallowReactive } from 'vue'

const FIRST_PAUSE = 30_000
/** So often the screen stays on for the next attempt, three and a half minutes in all: an iPhone that locks itself sends nothing. */
const WATCHED_PAUSES = 3

/** Sends again and again what didn't arrive. The pauses grow, for families pay for each attempt of a film. */
export function createRetries(send: () => void) {
  const state = shallowReactive({ unasked: 0 })
  let pause = FIRST_PAUSE
  let next: ReturnType<typeof setTimeout> | undefined

  function stop(): void {
    clearTimeout(next)
    next = undefined
  }

  function again(): void {
    stop()
    state.unasked++
    send()
  }

  return {
    /** The pupil did something a moment ago, and may look on. */
    get isWatched() { return state.unasked < WATCHED_PAUSES },

    /** Something didn't arrive: it is tried again after a while. */
    plan(): void {
      next ??= setTimeout(() => {
        pause *= 2
        again()
      }, pause)
    },
    /** The network is back. */
    now(): void {
      pause = FIRST_PAUSE
      again()
    },
    /** The pupil has done something: what is sent now begins with the shortest pause. */
    begin(): void {
      stop()
      pause = FIRST_PAUSE
      state.unasked = 0
    },
    stop,
  }
}
