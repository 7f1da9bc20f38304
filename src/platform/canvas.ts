import { keepFile } from './files'

export const pixelRatio = (): number => window.devicePixelRatio

/** Adds a rectangle with round corners to the path. Canvases of older iPhones have no way of their own. */
export function roundedRect(context: CanvasRenderingContext2D, x: number, y: number, width: number, height: number, radius: number): void {
  const corner = Math.min(radius, width / 2, height / 2)
  const [right, bottom] = [x + width, y + height]
  context.moveTo(x + corner, y)
  context.arcTo(right, y, right, bottom, corner)
  context.arcTo(right, bottom, x, bottom, corner)
  context.arcTo(x, bottom, x, y, corner)
  context.arcTo(x, y, right, y, corner)
  context.closePath()
}

export interface FileSize { destWidth: number, destHeight: number }

/**
 * A sheet that is drawn on in units of its own, `width` by `height`, but has exactly the pixels
 * of the file that it becomes, so that letters stay sharp.
 */
export function createCanvas(width: number, height: number, { destWidth, destHeight }: FileSize) {
  const canvas = document.createElement('canvas')
  canvas.width = destWidth
  canvas.height = destHeight
  const context = canvas.getContext('2d')
  if (!context) throw new Error('there is no canvas')
  context.scale(destWidth / width, destHeight / height)

  return {
    context,
    /** Path of a local image file. `quality` runs from 0 to 1 and only counts for JPEG. */
    toFile: (type = 'image/png', quality?: number) => new Promise<string>((resolve, reject) => {
      canvas.toBlob(file => file ? resolve(keepFile(file)) : reject(new Error('the canvas could not be exported')), type, quality)
    }),
  }
}

/**
 * A canvas that stands on the page. It is drawn on in units of its own, `width` by `height`, and has exactly
 * the pixels that the device gives it, so that lines stay sharp at every size.
 */
export class CanvasSurface {
  readonly context: CanvasRenderingContext2D
  /** Where the canvas stood when it was last measured. */
  bounds!: DOMRect

  constructor(readonly canvas: HTMLCanvasElement, readonly width: number, readonly height: number) {
    const context = canvas.getContext('2d')
    if (!context) throw new Error('Canvas context unavailable')
    this.context = context
    this.fit()
  }

  get isShown(): boolean {
    return this.bounds.width > 0 && this.bounds.height > 0
  }

  measure(): void {
    this.bounds = this.canvas.getBoundingClientRect()
  }

  /** Follows the canvas to the size at which it is shown now. True when that blanked it: everything has to be drawn again. */
  fit(): boolean {
    this.measure()
    if (!this.isShown) return false
    const { canvas, context, bounds } = this
    const ratio = pixelRatio() || 1
    const width = Math.round(bounds.width * ratio)
    const height = Math.round(bounds.height * ratio)
    if (width === canvas.width && height === canvas.height) return false
    Object.assign(canvas, { width, height })
    context.setTransform(width / this.width, 0, 0, height / this.height, 0, 0)
    return true
  }

  /** Blanks the canvas and gives its pixels back, of which a phone has few. */
  release(): void {
    Object.assign(this.canvas, { width: 0, height: 0 })
  }
}

/** A canvas that fills an element of the page and is drawn on in CSS pixels, whatever size the element takes. */
export class FieldCanvas {
  readonly context: CanvasRenderingContext2D
  private canvas = document.createElement('canvas')

  constructor(host: Element) {
    const context = this.canvas.getContext('2d')
    if (!context) throw new Error('Canvas context unavailable')
    this.context = context
    this.canvas.style.cssText = 'position:absolute;inset:0;width:100%;height:100%;pointer-events:none'
    host.append(this.canvas)
  }

  /** Gives the canvas the pixels that the device has for this size. Changing them blanks it. */
  fit(width: number, height: number): void {
    const ratio = pixelRatio() || 1
    const pixels = { width: Math.round(width * ratio), height: Math.round(height * ratio) }
    if (pixels.width === this.canvas.width && pixels.height === this.canvas.height) return
    Object.assign(this.canvas, pixels)
    this.context.setTransform(pixels.width / width, 0, 0, pixels.height / height, 0, 0)
  }

  remove(): void {
    Object.assign(this.canvas, { width: 0, height: 0 })
    this.canvas.remove()
  }
}

/** Tells the first size of an element and every later one. Returns what ends it. */
export function watchSize(element: Element, changed: () => void): () => void {
  const observer = new ResizeObserver(changed)
  observer.observe(element)
  return () => observer.disconnect()
}
