import { CanvasSurface } from '@/platform/canvas'

interface PenPoint { getPoint(): { x: number, y: number }, preventDefault(): void }
type PenListener = (point: PenPoint) => void

const ignore = () => {}

/** Or the browser takes a quick stroke for a scroll, and the next tap for what stops it. */
const keepTouch = (event: TouchEvent) => event.preventDefault()

/** What the stroke engine draws on, and where it hears the pen from: a finger, a mouse or a stylus. */
export class HanziRenderTarget extends CanvasSurface {
  private started: PenListener = ignore
  private moved: PenListener = ignore
  private ended: () => void = ignore
  /** The system took the pen away in the middle of a stroke, as when the phone locks. */
  dropped: () => void = ignore
  /** The pointer that writes. A palm or a second finger beside it is none of ours. */
  private pen: number | null = null

  constructor(canvas: HTMLCanvasElement, width: number, height: number, writable: boolean) {
    super(canvas, width, height)
    // Only who writes needs the touches; everywhere else they scroll the page.
    canvas.style.touchAction = writable ? 'none' : ''
    if (!writable) return
    canvas.addEventListener('pointerdown', this.down)
    canvas.addEventListener('pointermove', this.move)
    canvas.addEventListener('pointerup', this.up)
    canvas.addEventListener('pointercancel', this.cancel)
    canvas.addEventListener('touchstart', keepTouch, { passive: false })
  }

  getContext = () => this.context
  addPointerStartListener = (listener: PenListener) => { this.started = listener }
  addPointerMoveListener = (listener: PenListener) => { this.moved = listener }
  addPointerEndListener = (listener: () => void) => { this.ended = listener }

  override release(): void {
    super.release()
    const { canvas } = this
    canvas.style.touchAction = ''
    canvas.removeEventListener('pointerdown', this.down)
    canvas.removeEventListener('pointermove', this.move)
    canvas.removeEventListener('pointerup', this.up)
    canvas.removeEventListener('pointercancel', this.cancel)
    canvas.removeEventListener('touchstart', keepTouch)
  }

  private down = (event: PointerEvent): void => {
    this.measure()
    if (this.pen !== null || event.button !== 0 || !this.isShown) return
    this.pen = event.pointerId
    // A stroke may leave the box and come back.
    this.canvas.setPointerCapture(event.pointerId)
    this.started(this.pointOf(event))
  }

  private move = (event: PointerEvent): void => {
    if (event.pointerId === this.pen) this.moved(this.pointOf(event))
  }

  private up = (event: PointerEvent): void => {
    if (event.pointerId !== this.pen) return
    this.pen = null
    this.ended()
  }

  private cancel = (event: PointerEvent): void => {
    if (event.pointerId !== this.pen) return
    this.pen = null
    this.dropped()
  }

  private pointOf({ clientX, clientY }: PointerEvent): PenPoint {
    const { bounds, width, height } = this
    const point = { x: (clientX - bounds.left) * width / bounds.width, y: (clientY - bounds.top) * height / bounds.height }
    return { getPoint: () => point, preventDefault: ignore }
  }
}
