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
