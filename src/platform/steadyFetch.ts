/** Milliseconds without a single byte after which a file of the app isn't expected any more. Whoever needs it asks for it again. */
export const LONGEST_SILENCE = 15_000

/**
 * Like `fetch`, but a request on which nothing moves for `longestSilence` milliseconds is given up, also in the middle of its body.
 * As long as something comes, it may take as long as it needs. `ending` ends it from outside.
 */
export async function fetchWhileItComes(request: string | Request, { longestSilence = LONGEST_SILENCE, ending = new AbortController() } = {}): Promise<Response> {
  const giveUp = () => ending.abort(new DOMException('nothing came any more', 'TimeoutError'))
  let silence = setTimeout(giveUp, longestSilence)
  const over = () => clearTimeout(silence)
  const heard = () => {
    over()
    silence = setTimeout(giveUp, longestSilence)
  }
  ending.signal.addEventListener('abort', over)
  try {
    const answer = await fetch(request, { signal: ending.signal })
    if (answer.body) heard()
    else over()
    const body = answer.body?.pipeThrough(new TransformStream<Uint8Array, Uint8Array>({
      transform(part, next) {
        heard()
        next.enqueue(part)
      },
      flush: over,
    }))
    return new Response(body, answer)
  }
  catch (error) {
    over()
    throw error
  }
}
