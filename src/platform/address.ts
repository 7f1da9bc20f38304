// Each opened page has a history entry of its own, whose state is its level. Stepping down, be it by the browser's Back
// button or by an iPhone's swipe, is a back press of the app.
// Safari and Firefox pass over entries that were laid without a tap. A page that opened by itself gets its entry with the next one.

import { onTap } from './taps'

const LEAVE_GRACE = 400
/** WebKit forgets a tap after ten seconds. */
const TAP_COUNTS = 5000

let onBack: () => void = () => {}
let leaving = false
let level = 0
/** The highest entry that is known to exist. */
let highest = 0
let tappedAt = -Infinity
let shown = { level: 0, address: '' }

/** The browser loads a page again that was open in this window, not one from a link. */
export const isReopened = typeof history.state === 'number'

export const readAddress = (): string => location.hash.replace(/^#/, '')

/** The address of the top page, and how many back presses the app has an answer for. */
export function showAddress(fullPath: string, presses: number): void {
  shown = { level: presses, address: '#' + fullPath }
  settle()
}

function settle(): void {
  const missing = shown.level - level
  if (missing > 0 && highest > level) history.go(Math.min(missing, highest - level))
  else if (missing > 0 && performance.now() - tappedAt < TAP_COUNTS) layEntry()
  else history.replaceState(level, '', shown.address)
}

function layEntry(): void {
  highest = ++level
  history.pushState(level, '', shown.address)
}

export function watchBack(listener: () => void): void {
  onBack = listener
  // After a reload the entries are there already.
  if (isReopened) highest = level = history.state
  else history.replaceState(level, '')
  addEventListener('popstate', follow)
  onTap(noteTap)
}

function noteTap(): void {
  tappedAt = performance.now()
  if (level < shown.level) settle()
}

function follow(): void {
  if (typeof history.state !== 'number') {
    // Somebody typed another address: that is a new start.
    history.replaceState(level + 1, '')
    location.reload()
    return
  }
  const before = level
  level = history.state
  tappedAt = -Infinity
  if (leaving) history.back()
  else if (level < before) onBack()
  else settle()
}

/** Loads the app anew, on a page that isn't open yet. */
export function startAnewOn(fullPath: string): void {
  history.replaceState(level, '', '#' + fullPath)
  location.reload()
}

/** Steps out of the app, to wherever the pupil came from. Where that is nowhere, the next press is the browser's own. */
export function leaveApp(): void {
  leaving = true
  history.back()
  setTimeout(() => {
    leaving = false
    history.replaceState(level, '', shown.address)
  }, LEAVE_GRACE)
}
