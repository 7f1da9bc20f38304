/** Counts the seconds between `start` and `stop`. */
export function createSeconds(tick: () => void) {
  let timer: ReturnType<typeof setInterval> | undefined
  return {
    start(): void {
      timer ??= setInterval(tick, 1000)
    },
    stop(): void {
      clearInterval(timer)
      timer = undefined
    },
  }
}
