const STUDY_TIME = 180_000

/** Reports a lesson as studied once it was in view for three minutes, over several visits together. */
export function createStudyCredit(report: () => Promise<unknown>, now: () => number = () => performance.now()) {
  let remaining = STUDY_TIME
  let since = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let isCredited = false

  async function credit(): Promise<void> {
    timer = undefined
    remaining = 0
    isCredited = true
    try {
      await report()
    }
    catch {
      // The next visit sends it at once.
      isCredited = false
    }
  }

  function pause(): void {
    if (!timer) return
    clearTimeout(timer)
    timer = undefined
    remaining = Math.max(0, remaining - (now() - since))
  }

  return {
    start(): void {
      if (isCredited || timer) return
      since = now()
      timer = setTimeout(credit, remaining)
    },
    pause,
    /** Another pupil begins from the start. */
    reset(): void {
      pause()
      remaining = STUDY_TIME
      isCredited = false
    },
  }
}
