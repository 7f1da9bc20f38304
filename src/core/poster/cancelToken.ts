/** Ends steps that nobody waits for any more. Whatever has these two members can serve as a token. */
export interface Cancellable {
  readonly cancelled: boolean
  /** Runs the function on cancellation, at once when that has happened. Returns how to forget it. */
  register(onCancel: () => void): () => void
}

export interface CancelToken extends Cancellable { cancel(): void }

export function CancelToken(): CancelToken {
  const waiting = new Set<() => void>()
  let cancelled = false
  return {
    get cancelled() {
      return cancelled
    },
    register(onCancel) {
      if (cancelled) {
        onCancel()
        return () => {}
      }
      waiting.add(onCancel)
      return () => void waiting.delete(onCancel)
    },
    cancel() {
      cancelled = true
      const functions = [...waiting]
      waiting.clear()
      for (const onCancel of functions) onCancel()
    },
  }
}
