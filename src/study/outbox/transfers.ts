import { computed, shallowReactive } from 'vue'
import { uploadLimit, type UploadOptions } from '@/platform/upload'
import { withinTime } from '@/platform/timeLimit'

export type Upload = (key: string, path: string, options: UploadOptions) => Promise<{ url: string }>

/** With it fails what was ended, like a picker that was closed. */
const STOPPED = { errMsg: 'uploadFile:fail cancel' }

/** More at once only slow each other down. */
const AT_ONCE = 2

/** Takes files to the storage, a few at a time. Each has its time from the moment on which its turn comes. */
export function createTransfers(upload: Upload) {
  /** How much of each file is there, from 0 to 1, in the order in which they were given. */
  const files = shallowReactive(new Map<number, number>())
  const waiting: (() => void)[] = []
  let running = 0
  let lastId = 0
  let stopper = new AbortController()

  const total = computed(() => files.size)
  const share = computed(() => [...files.values()].reduce((sum, part) => sum + part, 0) / (files.size || 1))

  const turn = () => running < AT_ONCE ? void running++ : new Promise<void>(resolve => waiting.push(resolve))

  /** Whoever waits takes the place over. */
  function makeRoom(): void {
    const next = waiting.shift()
    if (next) return next()
    running--
    if (!running) files.clear()
  }

  async function send(key: string, path: string): Promise<string> {
    const id = ++lastId
    const { signal } = stopper
    files.set(id, 0)
    await turn()
    try {
      if (signal.aborted) throw signal.reason
      const sent = upload(key, path, { signal, progress: part => files.has(id) && files.set(id, part) })
      const stopped = new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason), { once: true }))
      const answer = await Promise.race([withinTime(uploadLimit(path), sent), stopped])
      if (!answer?.url) throw new Error('上传失败')
      files.set(id, 1)
      return answer.url
    }
    finally {
      makeRoom()
    }
  }

  return {
    total,
    share,
    send,
    /** Ends what is under way. */
    stop(): void {
      stopper.abort(STOPPED)
      stopper = new AbortController()
    },
  }
}

export type Transfers = ReturnType<typeof createTransfers>
