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
export async function awaitStep<T>(start: () => Promise<T>, { limit, lateText, cancellation, token }: Ends): Promise<T> {
  if (token?.cancelled) throw cancellation()
  const answer = start()
  let timer: ReturnType<typeof setTimeout> | undefined
  let forget: (() => void) | undefined
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(lateText)), limit)
    forget = token?.register(() => reject(cancellation()))
  })
  try {
    return await Promise.race([answer, end])
  }
  finally {
    clearTimeout(timer)
    forget?.()
  }
}
