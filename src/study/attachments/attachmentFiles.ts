/*
 * Downloads attachments to local paths, which can be opened or shared until they are released. A
 * path becomes known when its download succeeds, and the bridge, if there is one, remembers the
 * name to show for it. Uses are counted while they run: a release meanwhile only marks the path,
 * and the last use to end completes it.
 */
import { downloadFile } from '@/platform/download'
import { removeFile } from '@/platform/files'
import { isTimeout, withinTime } from '@/platform/timeLimit'
import { safeAttachmentName } from './attachmentNames'
import { createNativeFileBridge } from './nativeFileBridge'

export interface AttachmentDownload {
  /** The path of the file, which is known until its release. */
  promise: Promise<string>
  abort(): void
}

const LONGEST_USE = 120_000

/** Fetches what others attached, and opens or forwards it. */
export function createAttachmentFiles(bridge = createNativeFileBridge(), fetchFile = downloadFile) {
  const known = new Set<string>()
  const uses = new Map<string, number>()
  /** Released while somebody still used them. */
  const leaving = new Set<string>()

  function release(path: string): void {
    if (!known.has(path)) return
    // This comes before the check for uses, because it also cancels the plugin's running tasks on
    // this path, whose end the removal waits for.
    bridge?.forget(path)
    if (uses.has(path)) {
      leaving.add(path)
      return
    }
    known.delete(path)
    removeFile(path)
  }

  async function download(url: string, name: string, type: string, signal: AbortSignal): Promise<string> {
    const { statusCode, path } = await fetchFile(url, { signal }).catch((error) => {
      throw signal.aborted ? new Error('下载已取消') : error
    })
    if (statusCode !== 200 || !path) throw new Error('下载失败')
    known.add(path)
    bridge?.remember(path, safeAttachmentName(url, name, type))
    if (!signal.aborted) return path
    // The abort can come when the file has already arrived. `release` ignores unknown paths, so
    // the path had to be added to `known` first.
    release(path)
    throw new Error('下载已取消')
  }

  async function use(path: string, operate: () => Promise<void>): Promise<void> {
    if (!known.has(path)) throw new Error('文件已失效，请重新下载')
    uses.set(path, (uses.get(path) ?? 0) + 1)
    // The count follows the operation itself, not the time limit below: a caller may get the
    // timeout error while the file still counts as used.
    const done = operate().finally(() => {
      const others = uses.get(path)! - 1
      if (others) return uses.set(path, others)
      uses.delete(path)
      // The count must be gone by now, or `release` would only mark the path again.
      if (leaving.delete(path)) release(path)
    })
    await withinTime(LONGEST_USE, done).catch((error) => {
      throw isTimeout(error) ? new Error('文件操作超时，请重试') : error
    })
  }

  return {
    download(url: string, name = '', type = ''): AttachmentDownload {
      const cancelled = new AbortController()
      return { promise: download(url, name, type, cancelled.signal), abort: () => cancelled.abort() }
    },
    // Where the device has no plugin, the browser's own viewer does.
    open: (path: string, name = '') => use(path, () => (bridge ?? createNativeFileBridge()!).open(path, name)),
    share: (path: string) => use(path, async () => {
      if (!bridge) throw new Error('当前版本暂不支持此设备的文件导出')
      await bridge.share(path)
    }),
    release,
  }
}

export type AttachmentFiles = ReturnType<typeof createAttachmentFiles>
