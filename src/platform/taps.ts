/** Tells of every act of a person on the page. Browsers allow some things only then. */
export function onTap(listener: () => void): void {
  const tell = ({ isTrusted }: Event) => isTrusted && listener()
  for (const act of ['touchend', 'click', 'keydown']) addEventListener(act, tell, { capture: true, passive: true })
}
