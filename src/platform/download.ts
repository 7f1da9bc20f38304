import { keepFile } from './files'
import { httpFailure } from './http'

const DEFAULT_TIMEOUT = 60_000

interface DownloadOptions { timeout?: number, signal?: AbortSignal }

/**
 * Fetches a file into a temporary one, which is then the caller's to remove. Resolves for every status, with a path
 * only where a file came; rejects with {errMsg} when no answer arrives or `signal` ends the download.
 */
export async function downloadFile(url: string, { timeout = DEFAULT_TIMEOUT, signal }: DownloadOptions = {}): Promise<{ statusCode: number, path: string }> {
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(new DOMException('it took too long', 'TimeoutError')), timeout)
  const cancel = () => limit.abort(signal?.reason)
  if (signal?.aborted) cancel()
  signal?.addEventListener('abort', cancel)
  try {
    const answer = await fetch(url, { signal: limit.signal })
    return { statusCode: answer.status, path: answer.ok ? keepFile(await answer.blob()) : '' }
  }
  catch (error) {
    throw httpFailure('downloadFile', error)
  }
  finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', cancel)
  }
}
