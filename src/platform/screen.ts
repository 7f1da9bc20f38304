import { isOnHomeScreen } from './device'
import { endSilentFilm, playSilentFilm, readySilentFilm } from './silentFilm'
import { onTap } from './taps'

// Missing in Safari before 16.4, in older WebViews and on pages without a secure address. Apps on an iPhone's home screen
// have had one that does nothing, until Safari 18.4; no app there tells its version, but the same one brought `cookieStore`.
const canLock = 'wakeLock' in navigator && (!isOnHomeScreen() || 'cookieStore' in window)

let wishes = 0
let lock: WakeLockSentinel | undefined
let lastChange = Promise.resolve()

/**
 * Keeps the screen from going dark until the returned function is called. Browsers allow it shortly after a tap;
 * if they refuse, every further tap asks again. A hidden app loses this: ask again when it is back.
 */
export function keepScreenOn(): () => void {
  wishes++
  fulfil()
  return () => {
    wishes--
    fulfil()
  }
}

onTap(() => {
  if (!canLock) readySilentFilm()
  if (wishes) fulfil()
})

function fulfil(): void {
  if (canLock) lastChange = lastChange.then(changeLock)
  else if (wishes) playSilentFilm()
  else endSilentFilm()
}

/** Only one runs at a time, so that no lock is left behind. */
async function changeLock(): Promise<void> {
  const isHeld = lock?.released === false
  if (isHeld === wishes > 0) return
  // Low batteries refuse, too.
  if (wishes) lock = await navigator.wakeLock.request('screen').catch(() => undefined)
  else await lock?.release()
}
