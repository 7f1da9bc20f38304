// The browser's address shows the top page. Its Back button has to arrive as a back press of the app,
// so one spare history entry lies under the shown one: stepping onto it is the press.

const FLOOR = 'floor'
const TOP = 'top'
const LEAVE_GRACE = 400

let onBack: () => void = () => {}
let leaving = false

export const readAddress = (): string => location.hash.replace(/^#/, '')

export function showAddress(fullPath: string): void {
  const address = '#' + fullPath
  if (history.state === TOP) history.replaceState(TOP, '', address)
  else history.pushState(TOP, '', address)
}

export function watchBack(listener: () => void): void {
  onBack = listener
  // After a reload the spare entry is there already.
  if (history.state !== TOP) history.replaceState(FLOOR, '')
  addEventListener('popstate', () => {
    // Starts on typed addresses have left entries of their own below.
    if (leaving) history.back()
    else if (history.state === FLOOR) onBack()
    // Somebody typed another address: that is a new start.
    else if (history.state !== TOP) location.reload()
  })
}

/** Steps out of the app, to wherever the pupil came from. */
export function leaveApp(stay: () => void): void {
  leaving = true
  history.back()
  setTimeout(() => {
    leaving = false
    stay()
  }, LEAVE_GRACE)
}
