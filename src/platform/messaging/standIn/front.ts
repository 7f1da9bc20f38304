import { showOtherApp } from '../../app'

/** Puts the other app in front of ours; returns the way back. */
export function takeFront(pressBack: () => void): () => void {
  const ours = document.querySelector<HTMLElement>('#app')
  const focused = document.activeElement
  const comeBack = showOtherApp({ pressBack })
  if (ours) ours.inert = true
  return () => {
    if (ours) ours.inert = false
    if (focused instanceof HTMLElement) focused.focus()
    comeBack()
  }
}

/** Enters the app through a link, as from a cold start. */
export function enterOurApp(path: string): void {
  history.replaceState(history.state, '', '#/' + path.replace(/^\/+/, ''))
  location.reload()
}
