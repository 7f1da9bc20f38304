/*
 * Wraps an `AbortController`, whose signal aborts only once, so further calls of `cancel` run no
 * listener again.
 */
import type { Cancellable } from './awaitStep'

export interface CancelToken extends Cancellable { cancel(): void }

/** Ends everything that waits with it, at once. */
export function CancelToken(): CancelToken {
  const controller = new AbortController()
  const { signal } = controller
  return {
    get cancelled() {
      return signal.aborted
    },
    register(onCancel) {
      // An aborted signal sends no further event, so a late `onCancel` runs here.
      if (signal.aborted) onCancel()
      else signal.addEventListener('abort', onCancel, { once: true })
      return () => signal.removeEventListener('abort', onCancel)
    },
    cancel: () => controller.abort(),
  }
}
