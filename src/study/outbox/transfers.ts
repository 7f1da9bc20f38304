import { shallowReactive } from 'vue'
import { auth } from '@/core/services'
import { resolveLocalFile } from '@/platform/files'
import type { UploadOptions } from '@/platform/upload'

type Upload = (key: string, path: string, options: UploadOptions) => Promise<{ url: string }>

/** One file after the other, whatever homework it is for: side by side on a weak line, none arrives before it breaks. */
let line: Promise<unknown> = Promise.resolve()

/** Takes the files of a homework to the storage. */
export function createTransfers(upload: Upload) {
  /** Bytes of what is on its way, and of what has arrived since nothing was: so the share never goes back. */
  const files = shallowReactive(new Map<string, { size: number, sent: number }>())
  let underWay = 0

  const sum = (field: 'size' | 'sent') => [...files.values()].reduce((sum, file) => sum + file[field], 0)

  return {
    get total() { return files.size },
    /** How much of them is there, from 0 to 1. */
    get share() { return sum('sent') / (sum('size') || 1) },

    /** The address of what lies at the path, once the storage has it. Fails as soon as the signal says so. */
    async send(key: string, path: string, signal: AbortSignal): Promise<string> {
      signal.throwIfAborted()
      const file = shallowReactive({ size: resolveLocalFile(path)?.size ?? 0, sent: 0 })
      const ended = new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason as Error)))
      const progress = (part: number) => { file.sent = part * file.size }
      const session = auth.revision
      const turn = line.then(() => {
        signal.throwIfAborted()
        // Without a session the login page would open, whatever is being done.
        if (auth.revision !== session) throw new Error('the session has ended')
        return Promise.race([upload(key, path, { signal, progress }), ended])
      })
      line = turn.catch(() => {})
      files.set(key, file)
      underWay++
      try {
        const answer = await Promise.race([turn, ended])
        if (!answer?.url) throw new Error('上传失败')
        progress(1)
        return answer.url
      }
      catch (error) {
        files.delete(key)
        throw error
      }
      finally {
        if (!--underWay) files.clear()
      }
    },
  }
}

export type Transfers = ReturnType<typeof createTransfers>
