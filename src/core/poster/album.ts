import { type PhotoAlbum, photoAlbum } from '@/platform/album'
import { showModal } from '@/platform/dialogs'
import { messageOf } from '../messageOf'
import { isCancellation } from '../share/runtime'
import type { Cancellable } from '../step/awaitStep'
import { awaitSystemCall, LONGEST_CALL, SaveCancelledError } from './steps'

/** Until the system reports, or never will: whoever gave up waiting must not start a second save beside this one. */
let running: { until: number } | undefined

/** True when the pictures were saved and that still matters; false when there is nothing to tell. Fails when saving failed. */
export async function saveImageToAlbum(file: string | string[], isWanted: () => boolean, token?: Cancellable, album: PhotoAlbum = photoAlbum): Promise<boolean> {
  if (!file.length || running && Date.now() < running.until || !isWanted()) return false
  // Async, because a system may also fail at once, by an exception.
  const save = async () => album.save([file].flat())
  try {
    await awaitSystemCall(() => {
      const mine = running = { until: Date.now() + LONGEST_CALL }
      return save().finally(() => {
        if (running === mine) running = undefined
      })
    }, token)
    return isWanted()
  }
  catch (error) {
    if (!isWanted() || error instanceof SaveCancelledError) return false
    if (album.permission() === 'denied') {
      await offerSettings(isWanted, album, token).catch(() => {})
      return false
    }
    if (isCancellation(messageOf(error))) return false
    throw error
  }
}

async function offerSettings(isWanted: () => boolean, album: PhotoAlbum, token?: Cancellable): Promise<void> {
  const question = { title: '相册权限未开启', content: '请在系统设置中允许保存图片，授权后重新点击保存', confirmText: '去设置' }
  const { confirm } = await awaitSystemCall(() => showModal(question), token)
  if (confirm && isWanted()) await awaitSystemCall(() => album.openSettings(), token)
}
