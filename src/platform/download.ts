import { keepFile } from './files'
import { httpFailure } from './http'

/** Milliseconds without a single byte after which nothing more is expected. */
const LONGEST_SILENCE = 60_000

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
  const limit = new AbortController()
  const giveUp = () => limit.abort(new DOMException('it took too long', 'TimeoutError'))
  const timer = timeout ? setTimeout(giveUp, timeout) : undefined
  let silence = setTimeout(giveUp, LONGEST_SILENCE)
  const heard = () => {
    clearTimeout(silence)
    silence = setTimeout(giveUp, LONGEST_SILENCE)
  }
  const cancel = () => limit.abort(signal?.reason)
  if (signal?.aborted) cancel()
  signal?.addEventListener('abort', cancel)
  try {
    const answer = await fetch(url, { signal: limit.signal })
    return { statusCode: answer.status, path: answer.ok ? keepFile(await contentOf(answer, heard)) : '' }
  }
  catch (error) {
    throw httpFailure('downloadFile', error)
  }
  finally {
    clearTimeout(timer)
    clearTimeout(silence)
    signal?.removeEventListener('abort', cancel)
  }
}

/** The browser collects the parts, as it may put large files on the disk. */
function contentOf({ body, headers }: Response, heard: () => void): Promise<Blob> {
  const parts = body?.pipeThrough(new TransformStream<Uint8Array, Uint8Array>({
    transform(part, next) {
      heard()
      next.enqueue(part)
    },
  }))
  return new Response(parts, { headers }).blob()
}
