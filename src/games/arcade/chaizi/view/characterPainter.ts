import { GLYPH_SIZE, GLYPH_TOP, type GlyphData } from '@/literacy/strokes/glyphs'
import type { StrokeTrack } from './chaiziPacket'

type Context = CanvasRenderingContext2D
type Look = keyof typeof LOOKS

/** Contours tell the looks apart where colours don't. */
const LOOKS = {
  plain: { fill: '#868e9c', contour: '' },
  hinted: { fill: '#ffd35c', contour: '#a86c00' },
  selected: { fill: '#f0622b', contour: '#8f2d08' },
}
const CONTOUR = 14
/** Part of the field that stays free at each side. */
const MARGIN = 0.08
/** Wider than any stroke: its outline cuts off the rest. */
const BRUSH = 220

const lengthOf = (median: GlyphData['medians'][number]) =>
  median.reduce((sum, [x, y], index) => index ? sum + Math.hypot(x - median[index - 1]![0], y - median[index - 1]![1]) : 0, 0)

/** Draws one character whose strokes have looks of their own. */
export function createCharacterPainter({ strokes, medians }: GlyphData) {
  const outlines = strokes.map(outline => new Path2D(outline))
  let scale = 1
  let left = 0
  let top = 0

  function inGlyph(context: Context, paint: () => void): void {
    context.save()
    context.translate(left, top)
    context.scale(scale, -scale)
    context.lineCap = context.lineJoin = 'round'
    paint()
    context.restore()
  }

  return {
    /** Tells where the strokes run on a field of that size. */
    fit(width: number, height: number): StrokeTrack[] {
      scale = Math.min(width, height) * (1 - 2 * MARGIN) / GLYPH_SIZE
      left = (width - GLYPH_SIZE * scale) / 2
      top = (height - GLYPH_SIZE * scale) / 2 + GLYPH_TOP * scale
      return medians.map(median => ({ points: median.map(([x, y]) => ({ x: left + x * scale, y: top - y * scale })) }))
    },

    draw(context: Context, lookOf: (stroke: number) => Look): void {
      inGlyph(context, () => outlines.forEach((outline, index) => {
        const { fill, contour } = LOOKS[lookOf(index)]
        context.fillStyle = fill
        context.fill(outline)
        if (!contour) return
        context.strokeStyle = contour
        context.lineWidth = CONTOUR
        context.stroke(outline)
      }))
    },

    /** Writes a part of a stroke over the drawn character, as a brush does. */
    write(context: Context, stroke: number, part: number): void {
      const median = medians[stroke]!
      const length = lengthOf(median)
      inGlyph(context, () => {
        context.clip(outlines[stroke]!)
        context.strokeStyle = LOOKS.selected.fill
        context.lineWidth = BRUSH
        context.setLineDash([length * part, length])
        context.beginPath()
        median.forEach(([x, y]) => context.lineTo(x, y))
        context.stroke()
      })
    },
  }
}
