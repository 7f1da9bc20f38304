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
  let [firstFailure, lastFailure] = [0, 0]

  function drop(): void {
    stopWaiting()
    attempt = undefined
  }

  function retry(): boolean {
    const again = isWanted() ? attempt : undefined
    drop()
    again?.()
    return !!again
  }

  /** After an hour it waits for the page to be seen: when the network is back in the morning, nobody wants to be woken by it. */
  function retryUnasked(): void {
    if (Date.now() - firstFailure < AN_HOUR) retry()
  }

  return {
    failed(again: () => void): void {
      drop()
      attempt = again
      // So long after the last one, the pupil has begun something new.
      if (Date.now() - lastFailure > AN_HOUR) failures = 0
      lastFailure = Date.now()
      if (!failures) firstFailure = lastFailure
      const timer = setTimeout(retryUnasked, PAUSES[failures++] ?? PAUSES.at(-1))
      const stopListening = onNetworkBack(retryUnasked)
      stopWaiting = () => {
        clearTimeout(timer)
        stopListening()
      }
    },
    /** The pupil wants something else. */
    drop,
    /** The pupil is there. Tells whether anything was waiting. */
    tryNow(): boolean {
      failures = 0
      return retry()
    },
    /** Something is to be heard again. */
    succeeded(): void {
      failures = 0
      drop()
    },
  }
}
