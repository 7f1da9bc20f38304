/** Keeps the screen from going dark until the returned function is called. A hidden app loses this: ask again when it is back. */
export function keepScreenOn(): () => void {
  // Missing in older WebViews and on pages without a secure address; low batteries refuse.
  const lock = 'wakeLock' in navigator ? navigator.wakeLock.request('screen').catch(() => null) : null
  return () => void lock?.then(held => held?.release())
}
