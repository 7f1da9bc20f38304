import { watchSize } from '@/platform/canvas'
import type { GlyphData } from './glyphs'
import { HanziRenderTarget } from './renderTarget'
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
  /** The character stands, with all its strokes, however many of them are drawn. */
  loaded(strokes: readonly string[]): void
  failure(): void
  complete(): void
  correct(): void
  mistake(): void
}

const SIZE_LIMIT = 5000

/** Draws one packet into a canvas, as soon as the canvas has a size, until it is stopped. A stopped one tells nothing more. */
export class HanziWriterDriver {
  private target?: HanziRenderTarget
  private writer?: StrokeWriter
  private alive = true
  private deadline = setTimeout(() => this.fail(), SIZE_LIMIT)
  private forgetSize: () => void

  constructor(private canvas: HTMLCanvasElement, private packet: HanziRenderPacket, private events: HanziEvents) {
    this.forgetSize = watchSize(canvas, () => this.resize())
    void this.begin()
  }

  stop(): void {
    if (!this.alive) return
    this.alive = false
    clearTimeout(this.deadline)
    this.forgetSize()
    this.writer?.end()
    this.target?.release()
  }

  private fail(): void {
    if (!this.alive) return
    this.stop()
    this.events.failure()
  }

  private async begin(): Promise<void> {
    const { canvas, packet } = this
    const { clientWidth, clientHeight } = canvas
    if (!clientWidth || !clientHeight) return
    clearTimeout(this.deadline)
    try {
      this.target = new HanziRenderTarget(canvas, packet.width || clientWidth, packet.height || clientHeight, packet.quiz)
      this.writer = new StrokeWriter(this.target, packet)
      await this.writer.show(packet.character)
      if (!this.alive) return
      this.events.loaded(packet.glyph.strokes)
      this.play()
    }
    catch {
      this.fail()
    }
  }

  private play(): void {
    const { writer, packet, events } = this
    const whileAlive = (tell: () => void) => () => {
      if (this.alive) tell()
    }
    if (packet.quiz) writer?.quiz({ correct: whileAlive(events.correct), mistake: whileAlive(events.mistake), complete: whileAlive(events.complete) })
    else if (packet.loop) writer?.loop()
    else if (packet.animate) writer?.animate()
  }

  private resize(): void {
    const { target, writer } = this
    if (!target || !writer) return void this.begin()
    const isBlank = target.fit()
    if (!target.isShown) return writer.pause()
    if (isBlank) writer.redraw()
    writer.resume()
  }
}
