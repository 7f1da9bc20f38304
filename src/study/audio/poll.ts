/** Asks again and again, for something that the player tells no event of. Stops at "done", after the last try, or through the returned function. */
export function pollUntil(isDone: () => boolean, interval: number, tries: number, ended: () => void = () => {}): () => void {
  let left = tries
  const timer = setInterval(() => {
    left--
    if (!isDone() && left > 0) return
    clearInterval(timer)
    ended()
  }, interval)
  return () => clearInterval(timer)
}
