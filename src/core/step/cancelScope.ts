/** Ends everything that waits in it, at once. */
export class CancelScope {
  cancelled = false
  private listeners = new Set<() => void>()

  /** Runs the listener on cancellation, at once when that has happened. Returns how to forget it. */
  watch(listener: () => void): () => void {
    if (this.cancelled) listener()
    else this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  cancel(): void {
    this.cancelled = true
    const listeners = [...this.listeners]
    this.listeners.clear()
    for (const listener of listeners) listener()
  }
}
