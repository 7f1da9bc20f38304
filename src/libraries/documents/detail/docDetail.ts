/*
 * Shows one document with resized page pictures and takes the pupil to its files. A download is
 * noted first, then the server is asked to unpack the files if the document lists none, and then
 * the file page opens. When a login or a covered page interrupts this, the remaining step is kept
 * and taken up at the next showing. Each showing also fetches the document again.
 */
import { computed, reactive } from 'vue'
import { ApiError, LoginRequiredError } from '@/core/api/errors'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import { showToast } from '@/platform/dialogs'
import { type DocumentApi, documentApi } from '../documentApi'
import type { DocumentDetail, DocumentPreview } from '../answers'
import { appendImageProcess, webpSuffix } from '../images'
import { createRequestRunner } from '../requestRunner'

const RESIZE = '?x-oss-process=image/resize,'

/**
 * The picture parameters depend on the type of the document, not of the picture. Sound and film
 * get none, and an unknown or empty type is sized by the default.
 */
function sizeFor(fileType: string): string {
  switch (fileType) {
    case 'pdf': return `${RESIZE}w_794,m_lfit,g_center${webpSuffix()}`
    case 'ppt':
    case 'pptx': return `${RESIZE}w_768${webpSuffix()}`
    case 'mp3':
    case 'mp4': return ''
    default: return `${RESIZE}w_700,h_1000,g_center${webpSuffix()}`
  }
}

const sized = ({ preview_files = [], ...preview }: DocumentPreview) => {
  const suffix = sizeFor((preview.file_type ?? '').toLowerCase())
  return { ...preview, preview_files: preview_files.map(file => ({ ...file, url: appendImageProcess(file.url, suffix) })) }
}

const normalized = ({ previews, ...document }: DocumentDetail) => ({ ...document, previews: (previews ?? []).map(sized) })

/** What the server says, unless it says nothing. */
function reasonOf(error: unknown, fallback: string): string {
  // An ApiError carries the server's answer in its response; anything else thrown is searched for
  // a msg itself. A blank msg or one that isn't a string gives the fallback.
  const { msg } = ((error instanceof ApiError ? error.response : error) ?? {}) as { msg?: unknown }
  return typeof msg === 'string' && msg.trim() ? msg : fallback
}

interface Parts {
  api?: Pick<DocumentApi, 'fetchDocDetail' | 'createDownloadRecord' | 'unzipDocument'>
  open?: typeof navigate
  user?: typeof currentUser
}

/** One document with pictures of its pages, and the way to its files. */
export function createDocDetail({ api = documentApi, open = navigate, user = currentUser }: Parts = {}) {
  const session = new PageSession()
  const state = reactive({ doc: normalized({ id: 0, title: '' }), selected: 0, ready: false, downloading: false, failure: '' })
  const runner = createRequestRunner(state)
  const current = computed(() => state.doc.previews[state.selected] ?? { title: '', file_type: '', preview_files: [] })
  let documentId = ''
  /** What is left of a tap for the files, while something covers the page. A guest's tap opens the login. */
  let goOn: (() => Promise<void>) | undefined

  async function openFiles(): Promise<void> {
    // Navigation waits for a visible page. If the page was hidden while the server worked, just
    // this last step is left for later, so the download isn't noted twice.
    if (session.visible) await open('navigateTo', { url: '/pkgDoc/pages/docDownload/index', params: { id: state.doc.id } })
    else goOn = openFiles
  }

  /** Notes the download, and lets the server prepare the files. */
  async function download(): Promise<void> {
    if (state.downloading || !session.visible) return
    const { id, title, fifles } = state.doc
    let fallback = '下载失败。请稍后重试'
    state.downloading = true
    try {
      await api.createDownloadRecord(id, title)
      fallback = '下载失败，请稍后重试'
      if (!fifles?.length) await api.unzipDocument(id)
      // A second tap would note another download while the page is still on its way.
      await openFiles()
    }
    catch (error) {
      // After a missing login the whole download starts over, not just the step that failed.
      if (error instanceof LoginRequiredError) goOn = download
      else if (session.visible) showToast({ title: reasonOf(error, fallback) })
    }
    finally {
      state.downloading = false
    }
  }

  async function refresh(): Promise<void> {
    if (runner.busy || !session.visible) return
    await runner.run(() => api.fetchDocDetail(documentId), ({ data }) => {
      state.doc = normalized(data)
      // Keeps the selection inside the new list: with 4 selected and three previews left it
      // becomes 2, and with none it becomes 0.
      state.selected = Math.min(state.selected, Math.max(0, state.doc.previews.length - 1))
      state.ready = true
    }, { isQuiet: state.ready })
  }

  return withSession(session, {
    state,
    runner,
    current,
    refresh,

    load({ id = '' }: Record<string, string>): void {
      documentId = id
    },
    async show(): Promise<void> {
      runner.show()
      // Taken out before it runs, so that it runs once, and a step that is interrupted again can
      // store itself anew without being wiped.
      const step = goOn
      goOn = undefined
      // Whoever left the login again isn't sent back there.
      if (user()) void step?.()
      await refresh()
    },
    hide(): void {
      runner.hide()
    },
    dispose(): void {
      runner.dispose()
    },

    download,
    share: () => ({ title: '送您一份精品学习资料，点击即可免费下载~', path: '/pkgDoc/pages/docDetail/index', params: { id: documentId } }),
  }) satisfies PageModel & Record<string, unknown>
}
