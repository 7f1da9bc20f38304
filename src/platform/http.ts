import { timeSignal } from './timeLimit'

export interface HttpRequest {
  url: string
  method?: 'GET' | 'POST'
  data?: unknown
  header?: Record<string, string>
  timeout?: number
}

export interface HttpAnswer { statusCode: number, data: unknown }

export interface HttpFailure { errMsg: string }

const DEFAULT_TIMEOUT = 60_000
/** Browsers let 64 KB in all outlive a window. */
const LARGEST_FAREWELL = 8000

/** Resolves for every status; rejects with {errMsg} only when no answer arrives. A body that isn't JSON comes as text. */
export async function httpRequest({ url, method = 'GET', data, header, timeout = DEFAULT_TIMEOUT }: HttpRequest): Promise<HttpAnswer> {
  const body = data === undefined ? undefined : JSON.stringify(data)
  try {
    const answer = await fetch(url, {
      method,
      headers: header,
      body,
      // What is sent as the app is put away, such as how long it was used, has to arrive also when it is closed.
      keepalive: document.visibilityState === 'hidden' && !!body && body.length < LARGEST_FAREWELL,
      signal: timeSignal(timeout),
    })
    return { statusCode: answer.status, data: readBody(await answer.text()) }
  }
  catch (error) {
    throw httpFailure('request', error)
  }
}

export function httpFailure(operation: string, error: unknown): HttpFailure {
  const reason = error instanceof Error && error.name === 'TimeoutError' ? 'timeout' : error instanceof Error ? error.message : String(error)
  return { errMsg: `${operation}:fail ${reason}` }
}

/** For a part of the app that didn't come: everybody can tell it from one that an old browser can't run. */
export const noAnswer = (cause: unknown): Error => new Error(httpFailure('request', cause).errMsg, { cause })

function readBody(text: string): unknown {
  try {
    return JSON.parse(text)
  }
  catch {
    return text
  }
}
