import { onScopeDispose, shallowRef, watch } from 'vue'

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
  let timer: ReturnType<typeof setTimeout> | undefined

  function open(): void {
    const instantly = instantOnFirstOpen() && !openedBefore
    openedBefore = true
    rendered.value = true
    opening()
    if (instantly) entered.value = true
    // The content has to be drawn outside the screen first, or it would not slide.
    else timer = setTimeout(() => { entered.value = true }, ENTER_DELAY)
  }

  function close(): void {
    entered.value = false
    if (rendered.value) timer = setTimeout(() => { rendered.value = false }, LEAVE_TIME)
  }

  watch(rendered, visibilityChange, { flush: 'sync' })
  watch(show, (wanted) => {
    clearTimeout(timer)
    if (wanted) open()
    else close()
  }, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))

  return { rendered, entered }
}
