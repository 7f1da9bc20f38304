import type { CanvasSurface } from '@/platform/canvas'
import { GLYPH_SIZE, GLYPH_TOP } from './glyphs'
import type { HanziRenderPacket } from './characterDrawing'

// The engine's own margin is as wide on a small box as on a large one and leaves little of the character there.
export const marginOf = ({ width, height }: CanvasSurface): number => Math.min(width, height) * 0.08

/** A character that just stands there. The engine would need several times as long for it, and one page shows over twenty. */
export class StillCharacter {
  constructor(private surface: CanvasSurface, private packet: HanziRenderPacket) {}

  show(): void {
    this.redraw()
  }

  redraw(): void {
    const { context, width, height } = this.surface
    const { glyph, stroke } = this.packet
    const scale = (Math.min(width, height) - 2 * marginOf(this.surface)) / GLYPH_SIZE
    context.save()
    context.clearRect(0, 0, width, height)
    context.translate((width - GLYPH_SIZE * scale) / 2, (height - GLYPH_SIZE * scale) / 2 + GLYPH_TOP * scale)
    context.scale(scale, -scale)
    for (const outline of stroke < 0 ? glyph.strokes : glyph.strokes.slice(0, stroke + 1)) context.fill(new Path2D(outline))
    context.restore()
  }

  play(): void {}
  pause(): void {}
  resume(): void {}
  end(): void {}
}
