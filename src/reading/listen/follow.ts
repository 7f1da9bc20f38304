import type { ListeningContext } from './context'

const TAP = 10
const PAUSE = 3000

/** The view follows the reading, but not while the pupil looks around in the text. */
export function createFollow({ state, isAlive }: ListeningContext, isPlaying: () => boolean) {
  let startY: number | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function resume(): void {
    timer = undefined
    if (isAlive()) state.autoFollow = true
  }

  return {
    touchStart(y: number): void {
      startY = y
    },
    touchEnd(y: number): void {
      const hasMoved = startY !== undefined && Math.abs(y - startY) >= TAP
      startY = undefined
      if (!hasMoved) return
      clearTimeout(timer)
      state.autoFollow = false
      timer = isPlaying() ? setTimeout(resume, PAUSE) : undefined
    },
    /** Whoever comes back after a while finds the view at the line again. */
    hide(): void {
      startY = undefined
      if (!timer) return
      clearTimeout(timer)
      resume()
    },
  }
}
