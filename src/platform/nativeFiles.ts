import { chooseFiles } from './fileChooser'
import { keepFile, removeFile, resolveLocalFile, saveFile } from './files'

export type FileTaskKind = 'pick' | 'stat' | 'import' | 'open' | 'share'

/** Called with "files" and their list as JSON, with "closed", or with the code of an error. */
export type FileTaskReport = (event: string, payload: string) => void

/** Files beyond what the pickers for photos and videos reach. On a phone the package's native plugin fills this interface. */
export interface NativeFiles {
  supportsNativeFiles(): boolean
  /** False while another task runs. */
  runFileTask(id: number, kind: FileTaskKind, source: string, name: string, count: number, maxBytes: number, report: FileTaskReport): boolean
  cancelFileTask(id: number): void
  discardPickedFile(path: string): void
}

/** Other apps lend "content:" paths; what lies in the app's own folders has an absolute address. */
export const toNativePath = (path: string): string => /^(?:content:|file:|\/)/.test(path) ? path : new URL(path, document.baseURI).href

const ACCEPTED = '.doc,.docx,.xls,.xlsx,.pdf,.mp3'
const VIEWER_TIME = 60_000

/** What a server calls a page must not run as one of ours: only the name says what the system does with a file. */
function named(path: string, name: string): File {
  const content = resolveLocalFile(path)
  if (!content) throw new Error('APP_FILE_PERMISSION')
  const type = name.toLowerCase().endsWith('.pdf') ? 'application/pdf' : 'application/octet-stream'
  return new File([content], name || 'file', { type })
}

async function handOver(file: File, show: (address: string) => unknown): Promise<void> {
  const address = URL.createObjectURL(file)
  await show(address)
  setTimeout(() => URL.revokeObjectURL(address), VIEWER_TIME)
}

const listed = (files: { path: string, name: string, size: number }[]) => JSON.stringify(files)

const tasks: Record<FileTaskKind, (source: string, name: string, count: number, maxBytes: number) => Promise<string>> = {
  async pick(_, __, count) {
    // A browser lets the user choose more. Whoever asked tells which were too many.
    const files = await chooseFiles({ accept: ACCEPTED, multiple: count > 1 })
    return listed(files.map(file => ({ path: keepFile(file, file.name), name: file.name, size: file.size })))
  },
  async stat(source) {
    const { name, size } = named(source, (resolveLocalFile(source) as File | undefined)?.name ?? '')
    return listed([{ path: source, name, size }])
  },
  async import(source, name, _, maxBytes) {
    const file = named(source, name)
    if (file.size > maxBytes) throw new Error('APP_FILE_TOO_LARGE')
    return listed([{ path: keepFile(file, name), name: file.name, size: file.size }])
  },
  async open(source, name) {
    const file = named(source, name)
    // A browser shows only this kind itself; and it may refuse a new window.
    await handOver(file, address => (file.type === 'application/pdf' && window.open(address)) || saveFile(address, file.name))
    return ''
  },
  async share(source, name) {
    const file = named(source, name)
    const save = () => handOver(file, address => saveFile(address, file.name))
    if (!navigator.canShare?.({ files: [file] })) await save()
    else {
      await navigator.share({ files: [file] }).catch((error: DOMException) => {
        // Whoever closes the sheet has decided; without a fresh tap it doesn't open at all.
        if (error.name !== 'AbortError') return save()
      })
    }
    return ''
  },
}

let running = 0

/** The browser's own means. It has no way to close its file chooser; what is chosen too late is discarded by whoever asked. */
export const browserFiles: NativeFiles = {
  supportsNativeFiles: () => true,
  runFileTask(id, kind, source, name, count, maxBytes, report) {
    if (running) return false
    running = id
    const end = (event: string, payload = '') => {
      if (running === id) running = 0
      report(event, payload)
    }
    tasks[kind](source, name, count, maxBytes).then(
      files => files ? end('files', files) : end('closed'),
      (error: { errMsg?: string, message?: string }) => end(error.errMsg ? 'closed' : /^APP_FILE_/.test(error.message ?? '') ? error.message! : 'APP_FILE_FAILED'),
    )
    return true
  },
  cancelFileTask(id) {
    if (running === id) running = 0
  },
  discardPickedFile: removeFile,
}
