/** Ends everything that waits in one login, at once. */
export class CancelScope {
  cancelled = false
  private listeners = new Set<() => void>()

  watch(listener: () => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  cancel(): void {
    this.cancelled = true
    const listeners = [...this.listeners]
    this.listeners.clear()
    for (const listener of listeners) listener()
  }
}

export type StartStep<T> = (resolve: (value: T) => void, reject: (error: unknown) => void, unsettled: () => boolean) => void

export const cancelled = () => new Error('登录已取消')

/** Waits for something that the other app may never answer: it ends by an answer, by the time-out or with the scope. */
export function runLoginStep<T>(start: StartStep<T>, timeoutMs: number, scope: CancelScope): Promise<T> {
  if (scope.cancelled) return Promise.reject(cancelled())
  return new Promise<T>((resolve, reject) => {
    let settled = false
    const settle = (finish: () => void) => {
      if (settled) return
      settled = true
      clearTimeout(timer)
      unwatch()
      finish()
    }
    const fail = (error: unknown) => settle(() => reject(error))
    const timer = setTimeout(() => fail(new Error('登录授权超时，请重试')), timeoutMs)
    const unwatch = scope.watch(() => fail(cancelled()))
    try {
      start(value => settle(() => resolve(value)), fail, () => !settled)
    }
    catch (error) {
      fail(error)
    }
  })
}
