const LONGEST_WAIT = 2000

/** Runs a task when nothing else is to do, at the latest after two seconds; returns a function that calls it off. */
export function whenIdle(task: () => void): () => void {
  if (typeof requestIdleCallback !== 'function') {
    const timer = setTimeout(task, 300)
    return () => clearTimeout(timer)
  }
  const request = requestIdleCallback(task, { timeout: LONGEST_WAIT })
  return () => cancelIdleCallback(request)
}

/** Resolves when what has just changed stands on the screen, or at once in a hidden app, which paints nothing. */
export const painted = (): Promise<void> => new Promise((resolve) => {
  if (document.hidden) return resolve()
  // Work in a frame's own callback would hold that frame up.
  requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve)))
  // The app may be hidden meanwhile.
  setTimeout(resolve, 200)
})

/** Resolves when nothing else is to do, at the latest after two seconds. */
export const idle = (): Promise<void> => new Promise(resolve => void whenIdle(resolve))
