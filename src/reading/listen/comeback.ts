const PAUSES = [2000, 5000, 15_000, 45_000, 120_000, 300_000]

/**
 * In a dead spot the playlist would fall silent for good, and the phone may be in a pocket.
 * What failed is tried again by itself, ever more slowly, for as long as it is wanted.
 */
export function createComeback(isWanted: () => boolean) {
  let attempt: (() => void) | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let failures = 0

  function drop(): void {
    clearTimeout(timer)
    attempt = undefined
  }

  /** Tells whether anything was waiting. */
  function tryNow(): boolean {
    const again = isWanted() ? attempt : undefined
    drop()
    again?.()
    return !!again
  }

  return {
    failed(again: () => void): void {
      drop()
      attempt = again
      const pause = PAUSES[failures++]
      if (pause) timer = setTimeout(tryNow, pause)
    },
    /** The pupil wants something else. */
    drop,
    tryNow,
    /** Something is to be heard again. */
    succeeded(): void {
      failures = 0
      drop()
    },
  }
}
