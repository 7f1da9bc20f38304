import { addressOf } from './files'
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
}

/** So long, because browsers call sent what still waits in the device: on a weak line a whole photo does. */
const LONGEST_SILENCE = 120_000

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

/**
 * Posts a local file as a multipart form, however long that takes: it ends only when nothing moves any more.
 * Resolves for every status; rejects with {errMsg} when no answer arrives.
 */
export async function uploadFile({ url, filePath, name, formData = {}, signal: stopped, progress }: FileUpload): Promise<{ statusCode: number }> {
  const ending = new AbortController()
  const { signal } = ending
  let silence: ReturnType<typeof setTimeout> | undefined
  const move = () => {
    clearTimeout(silence)
    silence = setTimeout(() => ending.abort(new DOMException('nothing moves', 'TimeoutError')), LONGEST_SILENCE)
  }
  stopped?.addEventListener('abort', () => ending.abort(stopped.reason), { once: true })
  move()
  try {
    stopped?.throwIfAborted()
    const file = await fetch(addressOf(filePath), { signal })
    if (!file.ok) throw new Error('file not found')
    const form = new FormData()
    for (const [field, value] of Object.entries(formData)) form.append(field, String(value))
    // Storage services stop reading at the file, so it comes last.
    form.append(name, await file.blob(), 'file')
    const { status } = await postWithProgress(url, form, signal, (part) => {
      move()
      progress?.(part)
    })
    return { statusCode: status }
  }
  catch (error) {
    throw httpFailure('uploadFile', error)
  }
  finally {
    clearTimeout(silence)
  }
}
