import { nextTick, onScopeDispose, watch } from 'vue'

const STOPS = 'a[href], button, input, select, textarea, video[controls], [tabindex="0"]'

/** What lies over the page, the latest last. */
let panels: HTMLElement[] = []
/** Where the last key leads the focus, if it does. */
let direction: 'on' | 'back' | undefined
let titles = 0

/** What lies over the page in view. */
export const topPanel = (): HTMLElement | undefined => panels.filter(one => !one.closest('[inert]')).at(-1)

addEventListener('keydown', ({ key, shiftKey }) => { direction = key !== 'Tab' ? undefined : shiftKey ? 'back' : 'on' }, true)
addEventListener('pointerdown', () => { direction = undefined }, true)
addEventListener('focusin', ({ target }) => {
  const panel = direction && topPanel()
  // What stands beside the app, such as a picture that is looked at closely, keeps the focus itself.
  const isCovered = panel && !panel.contains(target as Node) && !!(target as Element).closest('.app')
  if (isCovered) enter(panel)
})

/** Goes on at the other end. What is hidden or switched off takes no focus. */
function enter(panel: HTMLElement): void {
  const stops = [...panel.querySelectorAll<HTMLElement>(STOPS)]
  if (direction === 'back') stops.reverse()
  const isInside = stops.some((stop) => {
    stop.focus()
    return document.activeElement === stop
  })
  if (!isInside) panel.focus()
}

/** A panel without a name of its own is called after its heading, or after what it says first. */
function nameByContent(panel: HTMLElement): void {
  const title = panel.querySelector('h1, h2, h3') ?? panel.querySelector('p')
  if (!title || panel.hasAttribute('aria-label')) return
  title.id ||= `panel-title-${++titles}`
  panel.setAttribute('aria-labelledby', title.id)
}

/**
 * Whoever works with a keyboard or a screen reader lands inside a panel as it opens, stays there, and is back where they were as it closes.
 * `open` may also name one of several panels that follow one another.
 */
export function useFocusInside(panel: () => HTMLElement | null, open: () => unknown): void {
  let before: HTMLElement | null = null
  let current: HTMLElement | null = null

  function leave(): void {
    panels = panels.filter(one => one !== current)
    current = null
  }

  function giveBack(): void {
    leave()
    // A page that is covered meanwhile takes no focus, and asking would cost a layout of the new one.
    if (!before?.closest('[inert]')) before?.focus({ preventScroll: true })
    before = null
  }

  watch(open, async (now, earlier) => {
    if (!now) return giveBack()
    leave()
    if (!earlier) {
      const focused = document.activeElement as HTMLElement | null
      // The page as a whole has the focus anyway once nothing else has it, and giving it would cost a layout.
      before = focused === document.body ? null : focused
    }
    await nextTick()
    current = panel()
    if (!current || open() !== now) return
    panels.push(current)
    nameByContent(current)
    // Browsers themselves heed `autofocus` only once a document.
    const wanted = current.querySelector<HTMLElement>('[autofocus]') ?? current
    wanted.focus({ preventScroll: true })
  }, { immediate: true, flush: 'post' })
  onScopeDispose(giveBack)
}
