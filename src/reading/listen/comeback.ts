import { onNetworkBack } from '@/platform/device'

const PAUSES = [2000, 5000, 15_000, 45_000, 120_000, 300_000]
const AN_HOUR = 3_600_000

/**
 * In a dead spot the playlist would fall silent for good, and the phone may be in a pocket.
 * What failed is tried again by itself, ever more slowly, and at once when the network is back.
 */
export function createComeback(isWanted: () => boolean) {
  let attempt: (() => void) | undefined
  let stopWaiting = () => {}
  let failures = 0
  let firstFailure = 0

  function drop(): void {
    stopWaiting()
    attempt = undefined
  }

  /** Tells whether anything was waiting. */
  function tryNow(): boolean {
    const again = isWanted() ? attempt : undefined
    drop()
    again?.()
    return !!again
  }

  /** After an hour it waits for the page to be seen: when the network is back in the morning, nobody wants to be woken by it. */
  function tryUnasked(): void {
    if (Date.now() - firstFailure < AN_HOUR) tryNow()
  }

  return {
    failed(again: () => void): void {
      drop()
      attempt = again
      if (!failures) firstFailure = Date.now()
      const timer = setTimeout(tryUnasked, PAUSES[failures++] ?? PAUSES.at(-1))
      const stopListening = onNetworkBack(tryUnasked)
      stopWaiting = () => {
        clearTimeout(timer)
        stopListening()
      }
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
