import { addressOf, resolveLocalFile } from './files'
import { httpFailure } from './http'

export interface FileUpload {
  url: string
  /** The address under which the device keeps the file, such as a blob address. */
  filePath: string
  /** Name of the form field that holds the file. */
  name: string
  formData?: Record<string, string | number>
  timeout?: number
}

const SHORTEST_LIMIT = 60_000
/** Bytes in a millisecond: a line that is slower carries no video anyway. */
const SLOWEST_LINE = 100

/** How long the file may take: at least a minute, and a large one longer. */
export const uploadLimit = (filePath: string): number => Math.max(SHORTEST_LIMIT, (resolveLocalFile(filePath)?.size ?? 0) / SLOWEST_LINE)

/** Posts a local file as a multipart form. Resolves for every status; rejects with {errMsg} when no answer arrives. */
export async function uploadFile({ url, filePath, name, formData = {}, timeout = uploadLimit(filePath) }: FileUpload): Promise<{ statusCode: number }> {
  const signal = AbortSignal.timeout(timeout)
  try {
    const file = await fetch(addressOf(filePath), { signal })
    if (!file.ok) throw new Error('file not found')
    const form = new FormData()
    for (const [field, value] of Object.entries(formData)) form.append(field, String(value))
    // Storage services stop reading at the file, so it comes last.
    form.append(name, await file.blob(), 'file')
    const answer = await fetch(url, { method: 'POST', body: form, signal })
    return { statusCode: answer.status }
  }
  catch (error) {
    throw httpFailure('uploadFile', error)
  }
}
