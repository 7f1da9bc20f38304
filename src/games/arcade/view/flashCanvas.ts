import type { PlayField } from './playField'

/** A game's canvas for what flashes over it. While it is blank it is hidden, or a phone would bring it to the screen in every frame. */
export function createFlashCanvas({ size, context }: Pick<PlayField, 'size' | 'context'>) {
  let isBlank = false

  return {
    clear(): void {
      if (isBlank || !context.value) return
      context.value.clearRect(0, 0, size.width, size.height)
      context.value.canvas.style.display = 'none'
      isBlank = true
    },
    /** What it is drawn on, once there is a place for it. */
    show(): CanvasRenderingContext2D | null {
      if (isBlank && context.value) context.value.canvas.style.display = ''
      isBlank = false
      return context.value
    },
  }
}

export type FlashCanvas = ReturnType<typeof createFlashCanvas>
