/*
 * Presents a `CancelScope` as a plain object through which a cancellation is read, awaited and
 * triggered.
 */
import type { Cancellable } from '../step/awaitStep'
import { CancelScope } from '../step/cancelScope'

export interface CancelToken extends Cancellable { cancel(): void }

export function CancelToken(): CancelToken {
  const scope = new CancelScope()
  return {
    // A getter, because a copied value would stay as it was at creation.
    get cancelled() {
      return scope.cancelled
    },
    register: onCancel => scope.watch(onCancel),
    cancel: () => scope.cancel(),
  }
}
