import { shallowReactive } from 'vue'
import { saveImageToAlbum } from '@/core/poster/album'
import type { Cancellable } from '@/core/step/awaitStep'
import { CancelToken } from '@/core/step/cancelToken'
import { showToast } from '@/platform/dialogs'
import { sharePosterImage } from './share'

interface PosterEvents {
  failed(error: unknown): void
  closed(): void
}

/** A picture that is painted on request and lies over the page until it was saved or closed. */
export function createPoster({ failed, closed }: PosterEvents, { save = saveImageToAlbum, share = sharePosterImage } = {}) {
  const state = shallowReactive({ busy: false, open: false, image: '' })
  /** Holds from one painting to the next; a page that is hidden and another pupil end it. */
  let own = CancelToken()
  /** Holds while the picture lies over the page. */
  let shown = CancelToken()

  function reset(): void {
    own.cancel()
    shown.cancel()
    Object.assign(state, { busy: false, open: false, image: '' })
  }

  function close(): void {
    if (!state.open) return
    state.open = false
    shown.cancel()
    closed()
  }

  return {
    state,
    reset,
    close,

    /** `paint` gives the path of the finished picture. */
    async create(paint: (token: Cancellable) => Promise<string>): Promise<void> {
      if (state.busy) return
      reset()
      const token = own = CancelToken()
      state.busy = true
      try {
        const image = await paint(token)
        if (token.cancelled) return
        shown = CancelToken()
        Object.assign(state, { image, open: true })
      }
      catch (error) {
        if (!token.cancelled) failed(error)
      }
      finally {
        if (!token.cancelled) state.busy = false
      }
    },

    async save(): Promise<void> {
      if (!state.open) return
      const token = shown
      const isWanted = () => !token.cancelled
      try {
        if (!await save(state.image, isWanted, token)) return
        showToast({ title: '保存成功', icon: 'success' })
        close()
      }
      catch {
        if (isWanted()) showToast({ title: '保存失败，请重试' })
      }
    },

    share(): Promise<void> {
      const token = own
      return share(state.image, () => !token.cancelled)
    },
  }
}

export type Poster = ReturnType<typeof createPoster>
