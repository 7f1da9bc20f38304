import { shallowReactive } from 'vue'
import { resolveLocalFile } from '@/platform/files'
import { uploadLimit, type UploadOptions } from '@/platform/upload'
import { withinTime } from '@/platform/timeLimit'

type Upload = (key: string, path: string, options: UploadOptions) => Promise<{ url: string }>

/** More at once only slow each other down. */
const AT_ONCE = 2

/** Takes files to the storage, a few at a time. Each has its time from the moment on which its turn comes. */
export function createTransfers(upload: Upload) {
  /** Bytes of what is on its way, and of what has arrived since the line was idle: so the share never goes back. */
  const files = shallowReactive(new Map<string, { size: number, sent: number }>())
  const waiting = new Set<() => void>()
  let running = 0

  const sum = (field: 'size' | 'sent') => [...files.values()].reduce((sum, file) => sum + file[field], 0)

  const turn = (signal: AbortSignal) => new Promise<void>((resolve, reject) => {
    if (running < AT_ONCE) {
      running++
      return resolve()
    }
    waiting.add(resolve)
    signal.addEventListener('abort', () => waiting.delete(resolve) && reject(signal.reason as Error))
  })

  /** Whoever waits takes the place over. */
  function makeRoom(): void {
    const [next] = waiting
    if (next) {
      waiting.delete(next)
      return next()
    }
    running--
    if (!running) files.clear()
  }

  async function carry(key: string, path: string, signal: AbortSignal, progress: (part: number) => void): Promise<string> {
    try {
      const ended = new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason as Error)))
      const answer = await Promise.race([withinTime(uploadLimit(path), upload(key, path, { signal, progress })), ended])
      if (!answer?.url) throw new Error('上传失败')
      progress(1)
      return answer.url
    }
    finally {
      makeRoom()
    }
  }

  return {
    get total() { return files.size },
    /** How much of them is there, from 0 to 1. */
    get share() { return sum('sent') / (sum('size') || 1) },

    /** The address of what lies at the path, once the storage has it. Fails as soon as the signal says so. */
    async send(key: string, path: string, signal: AbortSignal): Promise<string> {
      signal.throwIfAborted()
      const file = shallowReactive({ size: resolveLocalFile(path)?.size ?? 0, sent: 0 })
      files.set(key, file)
      try {
        await turn(signal)
        return await carry(key, path, signal, (part) => { file.sent = part * file.size })
      }
      catch (error) {
        files.delete(key)
        throw error
      }
    },
  }
}

export type Transfers = ReturnType<typeof createTransfers>
