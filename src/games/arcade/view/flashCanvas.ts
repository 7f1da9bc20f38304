import { watch } from 'vue'
import type { PlayField } from './playField'

/** A game's canvas for what flashes over it. While it is blank it is hidden, or a phone would bring it to the screen in every frame. */
export function createFlashCanvas({ size, context }: Pick<PlayField, 'size' | 'context'>) {
  function blank(display: '' | 'none'): CanvasRenderingContext2D | null {
    context.value?.clearRect(0, 0, size.width, size.height)
    if (context.value) context.value.canvas.style.display = display
    return context.value
  }
  const clear = () => void blank('none')
  watch(context, clear, { immediate: true, flush: 'sync' })

  return {
    clear,
    /** Blanks it for the next picture, if there is a place for one. */
    begin: () => blank(''),
  }
}

export type FlashCanvas = ReturnType<typeof createFlashCanvas>
