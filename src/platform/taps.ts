/** Tells of every act of a person on the page. Browsers allow some things only then. */
export function onTap(listener: () => void): void {
  const tell = ({ isTrusted }: Event) => isTrusted && listener()
  for (const act of ['touchend', 'click', 'keydown']) addEventListener(act, tell, { capture: true, passive: true })
}

/** A mouse that slips during a click would drag the picture away, and nothing would open. What a finger holds is left to the phone. */
export function dragNothingAway(): void {
  let isMouse = false
  addEventListener('pointerdown', ({ pointerType }) => { isMouse = pointerType === 'mouse' }, { capture: true, passive: true })
  addEventListener('dragstart', event => isMouse && event.preventDefault(), { capture: true })
}

/** Pixels by which a mouse may slip during a click. */
const SLIP = 10

/** What scrolls sideways only, around this element. */
function stripAround(target: Element | null): Element | undefined {
  for (let element = target; element; element = element.parentElement) {
    if (element.scrollWidth <= element.clientWidth) continue
    const { overflowX, overflowY } = getComputedStyle(element)
    if (overflowX === 'auto' && overflowY === 'hidden') return element
  }
}

/** A mouse pulls strips sideways, as a finger does: most have no other way to their end. What was pulled isn't clicked. */
export function pullStrips(): void {
  let strip: HTMLElement | undefined
  /** Where the mouse and the strip were at first. */
  let from = { x: 0, left: 0 }
  let isPulled = false

  function letGo(): void {
    if (isPulled) strip?.style.removeProperty('scroll-snap-type')
    strip = undefined
  }

  function pull(x: number): void {
    if (!isPulled && Math.abs(x - from.x) <= SLIP) return
    isPulled = true
    // Its stops would throw it back with each step.
    strip!.style.scrollSnapType = 'none'
    strip!.scrollTo({ left: from.left + from.x - x, behavior: 'instant' })
  }

  addEventListener('pointerdown', ({ pointerType, button, clientX, target }) => {
    isPulled = false
    strip = pointerType === 'mouse' && button === 0 ? stripAround(target as Element) as HTMLElement : undefined
    from = { x: clientX, left: strip?.scrollLeft ?? 0 }
  }, { capture: true, passive: true })
  addEventListener('pointermove', ({ buttons, clientX }) => {
    if (!strip) return
    // The button may have been released outside the window.
    if (buttons) pull(clientX)
    else letGo()
  }, { capture: true, passive: true })
  for (const end of ['pointerup', 'pointercancel']) addEventListener(end, letGo, { capture: true, passive: true })
  addEventListener('selectstart', event => strip && event.preventDefault(), { capture: true })
  addEventListener('click', (event) => {
    // Keys click, too, and have no `detail`.
    if (!isPulled || !event.detail) return
    event.preventDefault()
    event.stopPropagation()
  }, { capture: true })
}
