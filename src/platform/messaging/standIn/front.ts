import { showAddress } from '../../address'
import { comeForeground, goBackground } from '../../app'
import { topPage } from '../../pages'

/**
 * Puts the other app in front of ours, which then counts as hidden. Until it leaves, the back key and the
 * browser's own hide and show are meant for the other app. Returns the way back.
 */
export function takeFront(pressBack: () => void): () => void {
  const ours = document.querySelector<HTMLElement>('#app')
  const listening = new AbortController()
  const capture = { capture: true, signal: listening.signal }

  addEventListener('popstate', (event) => {
    event.stopImmediatePropagation()
    // The press used up the spare history entry.
    showAddress(topPage()?.fullPath ?? '/')
    pressBack()
  }, capture)
  addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.isComposing) return
    event.stopImmediatePropagation()
    pressBack()
  }, capture)
  addEventListener('visibilitychange', event => event.stopImmediatePropagation(), capture)

  if (ours) ours.inert = true
  goBackground()

  return () => {
    listening.abort()
    if (ours) ours.inert = false
    comeForeground()
  }
}

/** Enters the app through a link, as from a cold start. */
export function enterOurApp(path: string): void {
  history.replaceState(null, '', '#/' + path.replace(/^\/+/, ''))
  location.reload()
}
