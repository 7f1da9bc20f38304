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

/** Resolves for every status; rejects with {errMsg} only when no answer arrives. A body that isn't JSON comes as text. */
export async function httpRequest({ url, method = 'GET', data, header, timeout = DEFAULT_TIMEOUT }: HttpRequest): Promise<HttpAnswer> {
  try {
    const answer = await fetch(url, {
      method,
      headers: header,
      body: data === undefined ? undefined : JSON.stringify(data),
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

function readBody(text: string): unknown {
  try {
    return JSON.parse(text)
  }
  catch {
    return text
  }
}
