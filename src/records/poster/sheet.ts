/*
 * Wraps a canvas in the few drawing steps that posters need, with all positions in design units.
 * The callers share one context, so each step sets the font, fill or path it depends on instead of
 * trusting what the step before left behind. Clipping is undone after each use. Once everything is
 * painted, `toFile` gives the picture.
 */
import { posterExportSize } from '@/core/poster/media'
import { createCanvas, roundedRect } from '@/platform/canvas'

interface TextStyle {
  size: number
  bold?: boolean
  align?: CanvasTextAlign
  colour?: string
  /** Longer words are drawn narrower. */
  room?: number
}

/** A sheet that a poster is painted on, in the units of its design. */
export function createPosterSheet(width: number, height: number) {
  const { context, toFile } = createCanvas(width, height, posterExportSize(width, height))

  // A clip can only be narrowed, never widened, until the saved state is restored. Without save
  // and restore, everything painted later would be cut to this outline too.
  function clipped(outline: () => void, draw: () => void): void {
    context.save()
    context.beginPath()
    outline()
    context.clip()
    draw()
    context.restore()
  }

  // Measuring and painting both go through here, so a line that was wrapped with a style fits when
  // it is painted with the same style.
  const setFont = ({ size, bold }: TextStyle) => { context.font = `${bold ? 'bold ' : ''}${size}px sans-serif` }

  return {
    context,
    toFile,

    background: (image: CanvasImageSource): void => context.drawImage(image, 0, 0, width, height),

    /** `y` is the baseline. */
    text(words: string | number, x: number, y: number, style: TextStyle): void {
      setFont(style)
      context.textAlign = style.align ?? 'left'
      context.fillStyle = style.colour ?? '#fff'
      context.fillText(String(words), x, y, style.room)
    },

    bar(x: number, y: number, width: number, height: number, fill: string | CanvasGradient, radius = 0): void {
      context.beginPath()
      roundedRect(context, x, y, width, height, radius)
      context.fillStyle = fill
      context.fill()
    },

    gradient(from: number, to: number, first: string, last: string): CanvasGradient {
      // Both ends have the height 0, so the colour changes only from left to right, and `from` and
      // `to` are positions on the sheet, not within the bar.
      const gradient = context.createLinearGradient(from, 0, to, 0)
      gradient.addColorStop(0, first)
      gradient.addColorStop(1, last)
      return gradient
    },

    /** Breaks between any two characters, as Chinese may. */
    wrap(words: string, room: number, style: TextStyle): string[] {
      // `measureText` uses the font that is set at that moment, so this must come before the loop.
      setFont(style)
      const lines = ['']
      for (const character of words) {
        const line = lines.at(-1)!
        // An empty line takes its first character however wide it is, which avoids a blank line in
        // front. If characters measure 24 each and the room is 534.6, 22 of them fit (528) and the
        // 23rd (552) starts a new line. Empty words give one empty line.
        if (line && context.measureText(line + character).width > room) lines.push(character)
        else lines[lines.length - 1] = line + character
      }
      return lines
    },

    /** A round picture with a thin ring. */
    avatar(image: CanvasImageSource, x: number, y: number, radius: number): void {
      const circle = () => context.arc(x, y, radius, 0, 2 * Math.PI)
      // The picture is stretched to the square around the circle: centre 64 and radius 32 cover 32
      // to 96.
      clipped(circle, () => context.drawImage(image, x - radius, y - radius, 2 * radius, 2 * radius))
      // The ring is drawn after the clip has been lifted, because half of its width of 2 lies
      // outside the circle and would be cut off.
      context.beginPath()
      circle()
      context.strokeStyle = '#eee'
      context.lineWidth = 2
      context.stroke()
    },

    /** A code to be scanned, on white, so that it can be read before any background. */
    code(image: CanvasImageSource, x: number, y: number, side: number): void {
      context.beginPath()
      roundedRect(context, x, y, side, side, 12)
      context.fillStyle = '#fff'
      context.fill()
      clipped(() => roundedRect(context, x, y, side, side, 19), () => context.drawImage(image, x, y, side, side))
    },
  }
}
