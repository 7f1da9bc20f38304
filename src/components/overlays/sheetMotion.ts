import { shallowRef, watch } from 'vue'
import { useTimer } from '@/core/ui/useTimer'

const ENTER_DELAY = 30
const LEAVE_TIME = 200

interface SheetMotion {
  show: () => boolean
  instantOnFirstOpen: () => boolean
  opening: () => void
  visibilityChange: (visible: boolean) => void
}

/** Puts a sheet into the page, lets it slide in and out, and takes it away again. */
export function useSheetMotion({ show, instantOnFirstOpen, opening, visibilityChange }: SheetMotion) {
  const rendered = shallowRef(false)
  const entered = shallowRef(false)
  let openedBefore = false
  const timer = useTimer()

  function open(): void {
    const instantly = instantOnFirstOpen() && !openedBefore
    openedBefore = true
    rendered.value = true
    opening()
    if (instantly) entered.value = true
    // The content has to be drawn outside the screen first, or it would not slide.
    else timer.start(() => { entered.value = true }, ENTER_DELAY)
  }

  function close(): void {
    entered.value = false
    if (rendered.value) timer.start(() => { rendered.value = false }, LEAVE_TIME)
  }

  watch(rendered, visibilityChange, { flush: 'sync' })
  watch(show, (wanted) => {
    timer.stop()
    if (wanted) open()
    else close()
  }, { immediate: true })

  return { rendered, entered }
}
