/*
 * Waits for a document's files and exports them. show polls until a list comes; send then gets a
 * link, downloads a copy and hands it over, or opens the sheet with the link when the file is too
 * large. load has to come before show, because the requests use documentId. Work that waits
 * captures the view first and checks it afterwards, so what arrives after hide is dropped. Copies
 * on the device belong to this model until forget or dispose releases them.
 */
import { reactive } from 'vue'
import { isDeadEnd } from '@/core/api/errors'
import { isNoAnswer, messageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { reporter } from '@/core/services'
import { useLoadingToast } from '@/core/ui/useLoadingToast'
import { showToast } from '@/platform/dialogs'
import { type DocFileActions, docFileActions } from '../docFileActions'
import { type DocumentApi, documentApi } from '../documentApi'
import type { DocumentFile } from '../answers'
import { createRequestRunner } from '../requestRunner'

/** Bytes. What is larger is left to the browser. */
export const LARGEST_FILE = 200 * 1024 * 1024

/**
 * The waits add up to 500 + 9 × 1000 = 9500 ms at most, besides the time the answers take.
 */
const ATTEMPTS = 10
const FIRST_WAIT = 500
const WAIT = 1000
const FAILURE_SHOWN = 3000

const DEVICE_IS_FULL = 603300

type ExportedFile = DocumentFile & { /** Its copy on the device. */ tempPath?: string }

interface PlatformFailure { errno?: number, errMsg?: string }

const isFull = ({ errno, errMsg }: PlatformFailure) => errno === DEVICE_IS_FULL || !!errMsg?.includes('storage limit is exceeded')

interface Parts {
  /** Known once the app has started. */
  platform(): string | undefined
  api?: Pick<DocumentApi, 'listDocumentFiles' | 'getDocumentDownloadUrl'>
  files?: DocFileActions
  report?(failure: { error: unknown, data: unknown }): void
}

/** Waits until the server has prepared a document's files, and exports them one by one. */
export function createDocDownload({
  platform,
  api = documentApi,
  files = docFileActions,
  report = failure => void reporter.report({ ...failure, scene: 'download', level: 'error' }),
}: Parts) {
  const session = new PageSession()
  const indicator = useLoadingToast()
  const state = reactive({
    files: [] as ExportedFile[],
    loaded: false,
    /** The sheet for files that are too large is open. */
    large: false,
    fileLink: '',
    /** A file is being fetched or handed over. */
    sending: false,
    failure: '',
  })
  const request = createRequestRunner(state)
  // Paths still to be released. hide leaves them alone, so a file need not be fetched again when
  // the user returns.
  const copies = new Set<string>()
  let documentId = 0
  let abort = () => {}

  const wait = (milliseconds: number) => new Promise<void>((resolve) => { session.later(resolve, milliseconds) })

  /** The server may still be packing them. */
  async function awaitFiles(): Promise<DocumentFile[]> {
    const view = session.capture()
    /** Of the last attempt. */
    let failure: unknown
    // Makes a failed attempt look like an empty list, so that the loop goes on, and keeps the
    // error for the end.
    const notYet = (error: unknown) => {
      failure = error
      return []
    }
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      await wait(attempt ? WAIT : FIRST_WAIT)
      // Without this an error of the second attempt would still be told after eight empty lists.
      failure = undefined
      const found = await api.listDocumentFiles(documentId).then(({ data }) => data ?? [], notYet)
      // A view that is over also ends the loop, with whatever was found, so that no further
      // attempts are made.
      if (found.length || !session.valid(view)) return found
    }
    throw isNoAnswer(failure) || isDeadEnd(failure) ? failure : new Error('下载失败，请稍后重试')
  }

  const poll = () => request.run(awaitFiles, (found) => {
    state.files = found
    state.loaded = true
  }, { title: '下载中，请稍后' })

  /** False when the file is too large, or nobody waits for it any more. */
  async function fetchCopy(file: ExportedFile, isWanted: () => boolean): Promise<boolean> {
    const { data } = await api.getDocumentDownloadUrl(documentId, file)
    if (!isWanted()) return false
    if (!data.download_url) throw new Error('文档下载地址为空')
    // copy reads this link, so it is set before the size is judged.
    state.fileLink = data.download_url
    // Exactly 209715200 bytes are still downloaded, 209715201 open the sheet. A size that is no
    // number compares as false and leads to a download.
    if (Number(file.size) > LARGEST_FILE) {
      state.large = true
      return false
    }
    const download = files.download(state.fileLink, file.filename)
    // Stored before the wait, so that hide can end the download in progress.
    abort = download.abort
    const path = await download.promise
    // This path is not in copies yet, so nothing else would release it.
    if (!isWanted()) {
      files.release(path)
      return false
    }
    copies.add(path)
    file.tempPath = path
    return true
  }

  function explainFailure(error: unknown): string {
    if (isFull((error ?? {}) as PlatformFailure)) return '设备临时存储空间不足，请清理后重试'
    const isComputer = ['windows', 'mac'].includes(platform() ?? '')
    return messageOf(error, isComputer ? '文档保存失败，请联系客服' : '下载环节遇到异常，请联系客服')
  }

  function releaseCopies(): void {
    copies.forEach(path => files.release(path))
    copies.clear()
  }

  // Ending the session makes isWanted false for a running send. That send then leaves the state
  // alone, which is why sending and the indicator are reset here.
  function hide(): void {
    session.hide()
    abort()
    request.cancel()
    request.hide()
    indicator.clear()
    state.sending = false
  }

  return {
    state,
    request,

    load({ id }: Record<string, string>): void {
      documentId = Number(id)
    },
    show(): void {
      session.show()
      request.show()
      if (!state.loaded) void poll()
    },
    hide,
    dispose(): void {
      hide()
      session.dispose()
      request.dispose()
      releaseCopies()
    },
    forget(): void {
      // The tempPaths vanish with the list below, so no released copy can be sent. With loaded
      // false the next show polls again.
      releaseCopies()
      Object.assign(state, { files: [], loaded: false, large: false, fileLink: '' })
    },

    async send(index: number): Promise<void> {
      const file = state.files[index]
      // sending is the lock: a second tap while a file is under way is dropped, not queued.
      if (!file || state.sending || !session.visible) return
      const view = session.capture()
      const isWanted = () => session.valid(view)
      state.sending = true
      try {
        if (!file.tempPath) {
          indicator.show('下载中', false)
          if (!await fetchCopy(file, isWanted)) return
          indicator.clear()
        }
        await files.send(file.tempPath!)
      }
      catch (error) {
        // If the abort in hide rejects the download, it ends up here, and leaving the page is
        // neither reported nor shown as a failure.
        if (!isWanted()) return
        indicator.clear()
        report({ error, data: { document_id: documentId, filename: file.filename } })
        showToast({ title: explainFailure(error), duration: FAILURE_SHOWN })
      }
      finally {
        // After hide and show a newer send may hold the lock, and an older one must not open it.
        if (isWanted()) {
          indicator.clear()
          state.sending = false
        }
      }
    },

    async copy(): Promise<void> {
      const view = session.capture()
      const isCopied = await files.copy(state.fileLink).then(() => true, () => false)
      if (!session.valid(view)) return
      if (isCopied) showToast({ title: '复制链接成功', icon: 'success' })
      else showToast({ title: '复制失败，请重试' })
    },
  } satisfies PageModel & Record<string, unknown>
}
