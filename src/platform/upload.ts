import { addressOf, resolveLocalFile } from './files'
import { httpFailure } from './http'

export interface UploadOptions {
  /** Ends the upload. */
  signal?: AbortSignal
  /** Hears how much is there, from 0 to 1. */
  progress?(part: number): void
}

export interface FileUpload extends UploadOptions {
  url: string
  /** The address under which the device keeps the file, such as a blob address. */
  filePath: string
  /** Name of the form field that holds the file. */
  name: string
  formData?: Record<string, string | number>
  timeout?: number
}

const SHORTEST_LIMIT = 60_000
/** Bytes in a millisecond. Two files share a line, and ten minutes of voice have to get through in the country, too. */
const SLOWEST_LINE = 10

/** How long the file may take: at least a minute, and a large one longer. */
export const uploadLimit = (filePath: string): number => Math.max(SHORTEST_LIMIT, (resolveLocalFile(filePath)?.size ?? 0) / SLOWEST_LINE)

/** `fetch` doesn't tell how far it is. */
function postWithProgress(url: string, form: FormData, signal: AbortSignal, progress: (part: number) => void): Promise<{ status: number }> {
  return new Promise((resolve, reject) => {
    const post = new XMLHttpRequest()
    post.open('POST', url)
    post.upload.onprogress = ({ loaded, total }) => progress(total ? loaded / total : 0)
    post.onload = () => resolve(post)
    post.onerror = () => reject(new TypeError('network error'))
    signal.addEventListener('abort', () => {
      post.abort()
      reject(signal.reason)
    }, { once: true })
    post.send(form)
  })
}

/** Posts a local file as a multipart form. Resolves for every status; rejects with {errMsg} when no answer arrives. */
export async function uploadFile({ url, filePath, name, formData = {}, timeout = uploadLimit(filePath), signal: stopped, progress }: FileUpload): Promise<{ statusCode: number }> {
  const ending = new AbortController()
  const { signal } = ending
  const timer = setTimeout(() => ending.abort(new DOMException('it took too long', 'TimeoutError')), timeout)
  stopped?.addEventListener('abort', () => ending.abort(stopped.reason), { once: true })
  try {
    const file = await fetch(addressOf(filePath), { signal })
    if (!file.ok) throw new Error('file not found')
    const form = new FormData()
    for (const [field, value] of Object.entries(formData)) form.append(field, String(value))
    // Storage services stop reading at the file, so it comes last.
    form.append(name, await file.blob(), 'file')
    const answer = await (progress ? postWithProgress(url, form, signal, progress) : fetch(url, { method: 'POST', body: form, signal }))
    return { statusCode: answer.status }
  }
  catch (error) {
    throw httpFailure('uploadFile', error)
  }
  finally {
    clearTimeout(timer)
  }
}
