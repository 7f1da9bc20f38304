/*
 * Holds one film at a time in `current` and turns its start into a promise. `ready` or `close`
 * resolves it; `fail`, also called after 20 seconds without a start, rejects it. Going back,
 * hiding the page and the end of the scope all close the film.
 */
import { onScopeDispose, shallowRef } from 'vue'
import { useBackHandler } from '@/core/page/useBackHandler'
import { showToast } from '@/platform/dialogs'
import { usePageEvents } from '@/platform/usePage'

export interface VideoPreview {
  id: number
  url: string
  /** The film plays. */
  ready(): void
  fail(): void
  close(): void
}

const LONGEST_START = 20_000
const PRIORITY = 2200

/** A film over the whole page. `open` resolves once it plays, or when it is closed before. */
export function useVideoPreviewSession() {
  const current = shallowRef<VideoPreview | null>(null)
  let lastId = 0

  function open(url: string): Promise<void> {
    current.value?.close()
    return new Promise((resolve, reject) => {
      let isStarting = true
      // The first end decides the promise; later ones change nothing.
      const settle = (end: () => void) => {
        clearTimeout(timer)
        if (isStarting) end()
        isStarting = false
      }
      const preview: VideoPreview = {
        id: ++lastId,
        url,
        ready: () => settle(resolve),
        fail() {
          // A fault of a film already closed or replaced must not clear its successor.
          if (current.value !== preview) return
          // Once the film has started the promise is settled, so a toast has to report the fault.
          if (!isStarting) showToast({ title: '视频播放失败，请重试' })
          current.value = null
          settle(() => reject(new Error('视频打开失败')))
        },
        close() {
          if (current.value === preview) current.value = null
          settle(resolve)
        },
      }
      const timer = setTimeout(preview.fail, LONGEST_START)
      current.value = preview
    })
  }

  const close = () => current.value?.close()
  useBackHandler(() => !!current.value, close, () => PRIORITY)
  usePageEvents({ hide: close })
  onScopeDispose(close)
  return { current, open }
}
