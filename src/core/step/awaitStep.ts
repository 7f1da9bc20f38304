export type StartStep<T> = (resolve: (value: T) => void, reject: (reason: unknown) => void, isUnsettled: () => boolean) => void

/** Ends steps that nobody waits for any more. Whatever has these two members can serve as a token. */
export interface Cancellable {
  readonly cancelled: boolean
  /** Runs the function on cancellation, at once when that has happened. Returns how to forget it. */
  register(onCancel: () => void): () => void
}

interface Ends {
  /** Milliseconds. */
  limit: number
  lateText: string
  cancellation: () => Error
  token?: Cancellable
}

/** Waits for something that may never answer: it ends by an answer, by the time limit or by the token. */
export function awaitStep<T>(start: StartStep<T>, { limit, lateText, cancellation, token }: Ends): Promise<T> {
  return new Promise((resolve, reject) => {
    if (token?.cancelled) return reject(cancellation())
    let isUnsettled = true
    const once = <V>(settle: (value: V) => void) => (value: V) => {
      if (!isUnsettled) return
      isUnsettled = false
      clearTimeout(timer)
      forget?.()
      settle(value)
    }
    const fail = once(reject)
    const timer = setTimeout(() => fail(new Error(lateText)), limit)
    const forget = token?.register(() => fail(cancellation()))
    try {
      start(once(resolve), fail, () => isUnsettled)
    }
    catch (error) {
      fail(error)
    }
  })
}
