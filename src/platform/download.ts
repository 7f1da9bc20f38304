import { keepFile } from './files'
import { httpFailure } from './http'
import { fetchWhileItComes } from './steadyFetch'

interface DownloadOptions {
  /** For the whole file. Without it a large one may take as long as it keeps coming. */
  timeout?: number
  signal?: AbortSignal
}

/**
 * Fetches a file into a temporary one, which is then the caller's to remove. Resolves for every status, with a path
 * only where a file came; rejects with {errMsg} when no answer arrives or `signal` ends the download.
 */
export async function downloadFile(url: string, { timeout, signal }: DownloadOptions = {}): Promise<{ statusCode: number, path: string }> {
  const ending = new AbortController()
  const timer = timeout ? setTimeout(() => ending.abort(new DOMException('it took too long', 'TimeoutError')), timeout) : undefined
  const cancel = () => ending.abort(signal?.reason)
  if (signal?.aborted) cancel()
  signal?.addEventListener('abort', cancel)
  try {
    // Some files are made only when somebody asks for them.
    const answer = await fetchWhileItComes(url, { longestSilence: 60_000, ending })
    // The browser collects the parts, as it may put large files on the disk.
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
