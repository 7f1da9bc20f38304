import { watchSize } from '@/platform/canvas'
import type { GlyphData } from './glyphs'
import { HanziRenderTarget } from './renderTarget'
import { StillCharacter } from './stillCharacter'
import { StrokeWriter } from './strokeWriter'

export interface HanziRenderPacket {
  character: string
  glyph: GlyphData
  /** Units of the drawing; 0 takes the size of the canvas. */
  width: number
  height: number
  /** The last stroke to draw, from 0; -1 draws all. */
  stroke: number
  quiz: boolean
  loop: boolean
  animate: boolean
}

export interface HanziEvents {
  /** The character stands. Names all its strokes, however many are drawn. */
  loaded(strokes: readonly string[]): void
  /** There is nothing to draw, or nowhere. */
  failure(): void
  /** The pupil wrote the last stroke. */
  complete(): void
  /** The pupil wrote a stroke well. */
  correct(): void
  /** The pupil wrote something else. */
  mistake(): void
}

const SIZE_LIMIT = 5000

/** Draws one packet into a canvas, as soon as the canvas has a size, until it is stopped. From then on it tells nothing more. */
export class CharacterDrawing {
  private target?: HanziRenderTarget
  private drawing?: StillCharacter | StrokeWriter
  private alive = true
  private deadline = setTimeout(() => this.fail(), SIZE_LIMIT)
  private forgetSize: () => void

  constructor(private canvas: HTMLCanvasElement, private packet: HanziRenderPacket, private events: HanziEvents) {
    this.forgetSize = watchSize(canvas, () => this.resize())
    void this.begin()
  }

  /** `blank`: empties the canvas, too. One that leaves the page takes its picture along. */
  stop(blank = true): void {
    if (!this.alive) return
    this.alive = false
    clearTimeout(this.deadline)
    this.forgetSize()
    this.drawing?.end()
    if (blank) this.target?.release()
  }

  private fail(): void {
    if (!this.alive) return
    this.stop()
    this.events.failure()
  }

  private async begin(): Promise<void> {
    const { canvas, packet, events } = this
    const { clientWidth, clientHeight } = canvas
    if (!clientWidth || !clientHeight) return
    clearTimeout(this.deadline)
    try {
      this.target = new HanziRenderTarget(canvas, packet.width || clientWidth, packet.height || clientHeight, packet.quiz)
      const isStill = !packet.quiz && !packet.loop && !packet.animate
      this.drawing = isStill ? new StillCharacter(this.target, packet) : new StrokeWriter(this.target, packet)
      await this.drawing.show()
      if (!this.alive) return
      events.loaded(packet.glyph.strokes)
      this.drawing.play({
        correct: () => this.alive && events.correct(),
        mistake: () => this.alive && events.mistake(),
        complete: () => this.alive && events.complete(),
      })
    }
    catch {
      this.fail()
    }
  }

  private resize(): void {
    const { target, drawing } = this
    if (!target || !drawing) return void this.begin()
    const isBlank = target.fit()
    if (!target.isShown) return drawing.pause()
    if (isBlank) drawing.redraw()
    drawing.resume()
  }
}
