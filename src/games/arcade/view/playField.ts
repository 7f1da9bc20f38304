import { shallowReactive, shallowRef } from 'vue'
import { FieldCanvas, watchSize } from '@/platform/canvas'
import { onWindowResize } from '@/platform/device'

/** So long may a game that is in view be without a place to draw on. */
const PATIENCE = 5000

interface FieldParts {
  /** The game is in view, so its field must have a size. */
  isShown(): boolean
  /** There is a canvas of the right size. */
  ready(): void
  /** There won't be one. */
  failed(): void
}

/** The canvas on which a view draws its game, as large as its place on the page. Sizes are in CSS pixels. */
export function createPlayField(host: HTMLElement, { isShown, ready, failed }: FieldParts) {
  const size = shallowReactive({ width: 0, height: 0, left: 0, top: 0 })
  const context = shallowRef<CanvasRenderingContext2D | null>(null)
  const isEmpty = shallowRef(true)
  let canvas: FieldCanvas | undefined
  let deadline: ReturnType<typeof setTimeout> | undefined
  let alive = true

  function endDeadline(): void {
    clearTimeout(deadline)
    deadline = undefined
  }

  function createCanvas(): FieldCanvas | undefined {
    try {
      return new FieldCanvas(host)
    }
    catch {
      failed()
    }
  }

  function prepare(): void {
    if (!alive || !host.isConnected) return
    const { width, height } = host.getBoundingClientRect()
    if (!isShown() || !width || !height) {
      isEmpty.value = true
      if (!isShown()) endDeadline()
      else deadline ??= setTimeout(failed, PATIENCE)
      return
    }
    endDeadline()
    canvas ??= createCanvas()
    if (!canvas) return
    canvas.fit(width, height)
    Object.assign(size, { width, height })
    context.value = canvas.context
    isEmpty.value = false
    ready()
  }

  const stopWatching = [watchSize(host, prepare), onWindowResize(prepare)]

  return {
    host,
    size,
    context,
    /** Nothing can be drawn now. */
    isEmpty,
    prepare,
    dispose(): void {
      alive = false
      endDeadline()
      stopWatching.forEach(stop => stop())
      context.value = null
      canvas?.remove()
    },
  }
}

export type PlayField = ReturnType<typeof createPlayField>
