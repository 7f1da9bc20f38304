import { whenIdle } from '../idle'

/** Fetches sounds that may soon be heard, one after the other, so that they begin at once. Returns what calls it off. */
export function fetchSoundsAhead(addresses: readonly string[]): () => void {
  const over = new AbortController()
  const cancel = whenIdle(async () => {
    for (const address of addresses) {
      try {
        // The browser remembers it, and the player finds it there.
        await (await fetch(address, { signal: over.signal })).arrayBuffer()
      }
      catch {
        // Then the player asks for it, and says what is wrong.
        if (over.signal.aborted) return
      }
    }
  })
  return () => {
    cancel()
    over.abort()
  }
}
