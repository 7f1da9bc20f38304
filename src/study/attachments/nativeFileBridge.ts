import { browserFiles, type FileTaskKind, type NativeFiles, toNativePath } from '@/platform/nativeFiles'

export interface PickedFile {
  path: string
  /** As the user knows it. Its ending says what the file is. */
  name: string
  /** Bytes. */
  size: number
}

const MESSAGES: Readonly<Record<string, string>> = {
  APP_FILE_BUSY: '上一项文件操作尚未结束，请稍后重试',
  APP_FILE_SPACE: '设备剩余空间不足，请清理后重试',
  APP_FILE_PERMISSION: '无法读取所选文件，请重新选择或检查权限',
  APP_FILE_TOO_LARGE: '视频超过200M限制',
  APP_FILE_FORMAT: '仅支持doc/xls/pdf/mp3格式',
  APP_FILE_FAILED: '文件处理失败，请重试',
  APP_FILE_TIMEOUT: '文件操作超时，请重试',
}

export const nativeFileMessage = (code: unknown): string | undefined => Object.hasOwn(MESSAGES, String(code)) ? MESSAGES[String(code)] : undefined

const CANCELLED = 'APP_FILE_CANCELLED'

class NativeFileError extends Error {
  override name = 'NativeFileError'
  /** Whoever changed their mind is recognised by its "cancel", as with the system's pickers. */
  errMsg: string

  constructor(public code: string) {
    super(code === CANCELLED ? '文件操作已取消' : nativeFileMessage(code) ?? MESSAGES.APP_FILE_FAILED)
    this.errMsg = code === CANCELLED ? 'chooseFile:fail cancel' : this.message
  }
}

export const LARGEST_VIDEO = 200 * 1024 * 1024
const MOST_FILES = 5
/** Milliseconds. A viewer or a share sheet may stay open for as long as the user likes. */
const LIMITS: Partial<Record<FileTaskKind, number>> = { pick: 300_000, stat: 60_000, import: 60_000 }

const isPickedFile = ({ path, name, size }: PickedFile) => [path, name].every(text => text && typeof text === 'string') && Number.isSafeInteger(size) && size >= 0

function parsePickedFiles(payload: string): PickedFile[] {
  try {
    const files: PickedFile[] = JSON.parse(payload)
    if (!files.length || !files.every(isPickedFile)) throw new Error('no list of files')
    return files.map(({ path, name, size }) => ({ path, name, size }))
  }
  catch {
    throw new NativeFileError('APP_FILE_FAILED')
  }
}

interface FileTask {
  source?: string
  name?: string
  count?: number
  maxBytes?: number
  /** Whether somebody still waits for the outcome. */
  alive?: () => boolean
}

/** No two tasks share an id, whichever bridge began them. */
let lastId = 0

/** Runs the tasks of the device's file plugin, one promise for each. Nothing where the device has no such plugin. */
export function createNativeFileBridge(plugin: NativeFiles = browserFiles) {
  if (!plugin.supportsNativeFiles()) return undefined
  const running = new Map<number, { source: string, cancel(): void }>()
  const names = new Map<string, string>()

  function run(kind: FileTaskKind, { source = '', name = '', count = 1, maxBytes = 0, alive = () => true }: FileTask): Promise<PickedFile[]> {
    const id = ++lastId
    const leavesFiles = kind === 'pick' || kind === 'import'
    let timer: ReturnType<typeof setTimeout> | undefined
    return new Promise<PickedFile[]>((resolve, reject) => {
      let isOver = false
      const fail = (code: string) => {
        isOver = true
        reject(new NativeFileError(code))
      }
      const report = (event: string, payload: string) => {
        if (event !== 'files' && event !== 'closed') return fail(event || 'APP_FILE_FAILED')
        try {
          const files = event === 'files' ? parsePickedFiles(payload) : []
          if (!isOver && alive()) {
            isOver = true
            return resolve(files)
          }
          // Nobody will ever ask for these.
          if (leavesFiles) files.forEach(({ path }) => plugin.discardPickedFile(path))
          fail(CANCELLED)
        }
        catch (error) {
          reject(error)
        }
      }

      running.set(id, { source, cancel: () => plugin.cancelFileTask(id) })
      const limit = LIMITS[kind]
      if (limit) {
        timer = setTimeout(() => {
          fail('APP_FILE_TIMEOUT')
          plugin.cancelFileTask(id)
        }, limit)
      }
      if (!alive()) return fail(CANCELLED)
      try {
        if (!plugin.runFileTask(id, kind, source, name, count, maxBytes, report)) fail('APP_FILE_BUSY')
      }
      catch {
        fail('APP_FILE_FAILED')
      }
    }).finally(() => {
      clearTimeout(timer)
      running.delete(id)
    })
  }

  const hand = (kind: 'open' | 'share') => async (path: string, name = ''): Promise<void> => {
    await run(kind, { source: toNativePath(path), name: names.get(path) ?? name })
  }

  return {
    choose: (count: number, alive?: () => boolean) => run('pick', { count: Math.min(MOST_FILES, Math.max(1, count)), alive }),

    /** What another app only lends is copied, unless it is too large anyway. */
    async video(path: string, alive?: () => boolean): Promise<PickedFile> {
      const source = toNativePath(path)
      const [file] = await run('stat', { source, alive })
      if (!file || file.size > LARGEST_VIDEO || !source.startsWith('content:')) return file!
      return (await run('import', { source, name: file.name, maxBytes: LARGEST_VIDEO, alive }))[0]!
    },

    open: hand('open'),
    share: hand('share'),

    /** Under which name the user gets to see a file. */
    remember(path: string, name: string): void {
      names.set(path, name)
    },
    forget(path: string): void {
      names.delete(path)
      const source = toNativePath(path)
      for (const task of running.values()) {
        if (task.source === source) task.cancel()
      }
    },
  }
}
