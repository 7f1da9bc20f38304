import { onNetworkBack } from '@/platform/device'

const PAUSES = [2000, 5000, 15_000, 45_000, 120_000, 300_000]
const AN_HOUR = 3_600_000

/** For who looks at the page again when it happens. */
export const CAME_BACK = '刚才网络断了，播放停了一会儿，现在接着听'

/**
 * In a dead spot what is heard one after the other would fall silent for good, and the phone may be in a pocket.
 * What failed is tried again by itself, ever more slowly, and at once when the network is back.
 */
export function createComeback(isWanted: () => boolean) {
  let attempt: (() => void) | undefined
  let stopWaiting = () => {}
  let failures = 0
  /** Of the last sound or tap. */
  let wantedAt = Date.now()
  /** What begins meanwhile is no wish of the pupil's. */
  let isTrying = false

  function stop(): void {
    stopWaiting()
    attempt = undefined
  }

  function noteWish(): void {
    wantedAt = Date.now()
    failures = 0
    isTrying = false
  }

  function retry(): boolean {
    const again = isWanted() ? attempt : undefined
    stop()
    isTrying = !!again
    again?.()
    return !!again
  }

  /** After an hour it waits for the page to be seen: when phone or network are back in the morning, nobody wants to be woken by it. */
  function retryUnasked(): void {
    if (Date.now() - wantedAt < AN_HOUR) retry()
  }

  return {
    /** Tells whether this is news: the attempts that follow by themselves needn't be told one by one. */
    failed(again: () => void): boolean {
      stop()
      isTrying = false
      attempt = again
      const timer = setTimeout(retryUnasked, PAUSES[failures++] ?? PAUSES.at(-1))
      const stopListening = onNetworkBack(retryUnasked)
      stopWaiting = () => {
        clearTimeout(timer)
        stopListening()
      }
      return failures === 1
    },
    /** Something else is to be heard, or nothing. */
    drop(): void {
      if (!isTrying) noteWish()
      stop()
    },
    /** The pupil is there. Tells whether anything was waiting. */
    tryNow(): boolean {
      noteWish()
      return retry()
    },
    /** Something is to be heard again. */
    succeeded(): void {
      noteWish()
      stop()
    },
  }
}
