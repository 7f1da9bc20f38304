/** Milliseconds without a single byte after which a file of the app isn't expected any more. Whoever needs it asks for it again. */
export const LONGEST_SILENCE = 15_000

/**
 * Like `fetch`, but a request on which nothing moves for `longestSilence` milliseconds is given up, also in the middle of its body.
 * As long as something comes, it may take as long as it needs. `ending` ends it from outside.
 */
export async function fetchWhileItComes(request: string | Request, { longestSilence = LONGEST_SILENCE, ending = new AbortController() } = {}): Promise<Response> {
  async function waitFor<T>(next: Promise<T>): Promise<T> {
    const silence = setTimeout(() => ending.abort(new DOMException('nothing came any more', 'TimeoutError')), longestSilence)
    try {
      return await next
    }
    finally {
      clearTimeout(silence)
    }
  }
  const answer = await waitFor(fetch(request, { signal: ending.signal }))
  const source = answer.body?.getReader()
  // Older browsers that open the app all the same have no `TransformStream`.
  const body = source && new ReadableStream<Uint8Array>({
    async pull(body) {
      const { done, value } = await waitFor(source.read())
      if (done) body.close()
      else body.enqueue(value)
    },
    cancel: reason => source.cancel(reason),
  })
  return new Response(body, answer)
}
