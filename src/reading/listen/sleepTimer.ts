import { formatClock } from '@/study/text/timing'
import { loopModes, sleepTimerMinutes } from './choices'
import type { ListeningContext } from './context'

const MINUTE = 60_000
const off = { timerIndex: 0, countdown: '0:00' }

/** Ends the reading when its time is up. It looks at the clock, because timers run late in a hidden page. */
export function createSleepTimer({ options, state }: ListeningContext, { pause, advanceLoop }: { pause(): void, advanceLoop(): void }) {
  let deadline = 0
  let ticker: ReturnType<typeof setInterval> | undefined

  function cancel(): void {
    clearInterval(ticker)
    deadline = 0
    Object.assign(state, off)
  }

  function tick(): void {
    if (!deadline) return
    const seconds = Math.ceil((deadline - options.now()) / 1000)
    if (seconds > 0) {
      if (state.visible) state.countdown = formatClock(seconds, false)
      return
    }
    cancel()
    pause()
  }

  function choose(index: number): void {
    const minutes = sleepTimerMinutes[index]
    if (minutes === undefined || index === state.timerIndex) return
    cancel()
    state.modal = ''
    if (!minutes) return
    Object.assign(state, { timerIndex: index, countdown: `${minutes}:00` })
    deadline = options.now() + minutes * MINUTE
    ticker = setInterval(tick, 1000)
    // Without a loop the reading would end long before the timer.
    if (state.loop === loopModes.off) advanceLoop()
  }

  return { choose, cancel, tick }
}
