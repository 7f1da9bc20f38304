/*
 * Fetches the pictures and the text of an activity and puts them onto the device in one run.
 * download draws a marked copy of each remaining image, saves the copies in steps and then lets
 * the text reach the clipboard; copy handles the text alone. Two variables outlive a run: index
 * remembers how far the saving got, and token lets hide and dispose cancel the run in progress.
 * forget moves index back to the start.
 */
import { shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { posterMediaActions } from '@/core/poster/media'
import { awaitPosterStep, SaveCancelledError } from '@/core/poster/steps'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { CancelToken } from '@/core/step/cancelToken'
import { inSteps } from '@/platform/album'
import { writeClipboard } from '@/platform/clipboard'
import { showToast } from '@/platform/dialogs'
import { removeFileLater } from '@/platform/files'
import { drawMarkedImage } from './drawMarkedImage'
import { MaterialActivityApi } from './materialApi'
import type { MaterialActivityDetail } from './answers'

interface Parts {
  user?(): Pick<UserRecord, 'userid'> | null
  /** Path of a copy of the image that carries the mark. */
  drawMarkedImage?: typeof drawMarkedImage
  api?: Pick<typeof MaterialActivityApi, 'detail'>
  media?: Pick<typeof posterMediaActions, 'save'>
  write?: typeof writeClipboard
}

/** Pictures and a text to post elsewhere: one tap puts all of them onto the device. */
export function createMaterialActivity({
  user = currentUser,
  drawMarkedImage: draw = drawMarkedImage,
  api = MaterialActivityApi,
  media = posterMediaActions,
  write = writeClipboard,
}: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({
    detail: { intro: '', image_urls: [] } as MaterialActivityDetail,
    loading: false,
    loaded: false,
    failure: '',
    downloading: false,
  })
  /** The image that is saved next: whatever interrupts a run, the next one goes on there. */
  let index = 0
  let token = CancelToken()

  const fetch = () => loadPage(state, session, async (isWanted) => {
    const detail = await api.detail()
    if (isWanted()) Object.assign(state, { detail, loaded: true })
  }, '加载失败，请重试')

  function stop(): void {
    token.cancel()
    state.downloading = false
  }

  async function download(): Promise<void> {
    const userid = user()?.userid
    const { intro, image_urls: images } = state.detail
    // downloading is checked and set without an await in between, so a double tap starts one run.
    if (!session.visible || !userid || state.downloading || !images.length) return
    const view = session.capture()
    // run stays with this call, while token may be replaced by a later one.
    const run = token = CancelToken()
    state.downloading = true
    let complaint = ''

    async function saveImages(): Promise<string> {
      const files: string[] = []
      try {
        // The complaint is set ahead of each stage, so the catch below can tell which one failed.
        complaint = '图片下载失败，请稍后再试'
        // All copies are drawn before the first is saved. With three images and an index of 1, the
        // last two are drawn.
        for (const image of images.slice(index)) files.push(await draw(image, `${userid}-${Date.now()}`, run))
        complaint = '保存图片失败，请重试'
        for (const step of inSteps(files)) {
          await media.save(step, run)
          // Counted only after the step is saved: if the second of three single-file steps fails,
          // index stays at 1 and the next run begins with that image.
          index += step.length
        }
      }
      finally {
        // The drawn copies are temporary and are given up for removal whether or not they were
        // saved.
        files.forEach(removeFileLater)
      }
      complaint = '文案复制失败，请重试'
      return intro
    }

    const saving = saveImages()
    // Browsers copy only in answer to a tap, so the clipboard is asked now and waits for its text until the images are saved.
    const copying = write(saving)
    // When saving fails, the await below throws before anyone awaits copying, which rejects as
    // well. This handler keeps that from being reported as an unhandled rejection.
    copying.catch(() => {})
    try {
      await saving
      await awaitPosterStep(() => copying, run)
      // If the page was left meanwhile, index stays past the last image, and the next run saves
      // nothing more but still copies the text.
      if (!session.valid(view)) return
      index = 0
      showToast({ title: '文案复制成功，图片下载成功' })
    }
    catch (error) {
      if (session.valid(view) && !(error instanceof SaveCancelledError)) showToast({ title: complaint })
    }
    finally {
      // A run that was stopped and followed by another must not cancel its successor or clear its
      // downloading flag.
      if (run === token) stop()
    }
  }

  async function copy(): Promise<void> {
    if (!session.visible || !state.detail.intro) return
    const view = session.capture()
    // Both outcomes become a boolean, so a refused clipboard leads to a toast instead of an
    // exception.
    const isCopied = await write(state.detail.intro).then(() => true, () => false)
    if (session.valid(view)) showToast({ title: isCopied ? '文案复制成功' : '文案复制失败，请重试' })
  }

  return withSession(session, {
    state,
    download,
    copy,

    async show(): Promise<void> {
      if (!state.loaded) await fetch()
    },
    hide(): void {
      stop()
    },
    dispose(): void {
      stop()
    },
    forget(): void {
      index = 0
    },
  }) satisfies PageModel & Record<string, unknown>
}
