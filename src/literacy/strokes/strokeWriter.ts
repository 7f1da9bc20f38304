import HanziWriter from 'hanzi-writer'
import type { HanziEvents, HanziRenderPacket } from './characterDrawing'
import type { HanziRenderTarget } from './renderTarget'
import { marginOf } from './stillCharacter'

const BLACK = '#000000'
/** Of the pupil's own line, in the units of the character. */
const PEN_WIDTH = 32

type Colour = Record<'r' | 'g' | 'b' | 'a', number>
interface StrokeLook { displayPortion: number, opacity: number, strokeColor: Colour }
/** What the engine keeps for each stroke. */
interface EngineStroke { _path2D: Path2D, render(context: CanvasRenderingContext2D, look: StrokeLook): void }
type EngineRenderer = Record<'_mainCharRenderer' | '_outlineCharRenderer' | '_highlightCharRenderer', { _strokeRenderers: EngineStroke[] }>

/**
 * The engine draws each stroke with a brush behind a stencil, also those that stand there already, and all of them anew
 * for every movement of the pen. Where the whole stroke is seen, filling its outline looks the same and takes a fraction.
 */
function fillWholeStrokes(renderer: EngineRenderer): void {
  const parts = [renderer._mainCharRenderer, renderer._outlineCharRenderer, renderer._highlightCharRenderer]
  for (const stroke of parts.flatMap(part => part._strokeRenderers)) {
    const drawPart = stroke.render.bind(stroke)
    stroke.render = (context, look) => {
      if (look.displayPortion < 1) return drawPart(context, look)
      const { r, g, b, a } = look.strokeColor
      context.fillStyle = `rgba(${r},${g},${b},${a * look.opacity})`
      context.fill(stroke._path2D)
    }
  }
}

/** A character that writes itself or is written by the pupil. No other file knows what the stroke engine looks like inside. */
export class StrokeWriter {
  private writer: HanziWriter

  constructor(target: HanziRenderTarget, private packet: HanziRenderPacket) {
    const { glyph, stroke, quiz } = packet
    const drawn = stroke < 0 ? glyph : { ...glyph, strokes: glyph.strokes.slice(0, stroke + 1) }
    this.writer = new HanziWriter(target.canvas, {
      width: target.width,
      height: target.height,
      padding: marginOf(target),
      strokeColor: BLACK,
      highlightColor: BLACK,
      drawingColor: BLACK,
      drawingWidth: PEN_WIDTH,
      showHintAfterMisses: 2,
      showCharacter: !quiz,
      showOutline: !quiz,
      strokeAnimationSpeed: 0.8,
      strokeFadeDuration: 500,
      renderer: 'canvas',
      rendererOverride: { createRenderTarget: () => target as never },
      charDataLoader: (_character, loaded) => loaded(drawn as never),
    })
    target.dropped = () => this.dropStroke()
  }

  async show(): Promise<void> {
    await this.writer.setCharacter(this.packet.character)
    fillWholeStrokes(this.writer._hanziWriterRenderer as unknown as EngineRenderer)
  }

  play({ correct, mistake, complete }: Pick<HanziEvents, 'correct' | 'mistake' | 'complete'>): void {
    const { quiz, loop } = this.packet
    if (quiz) void this.writer.quiz({ onCorrectStroke: correct, onMistake: mistake, onComplete: complete })
    else if (loop) void this.writer.loopCharacterAnimation()
    else void this.writer.animateCharacter()
  }

  pause(): void {
    void this.writer.pauseAnimation()
  }

  resume(): void {
    void this.writer.resumeAnimation()
  }

  /** Draws what the canvas showed before it got another size. */
  redraw(): void {
    const { _renderState: now, _hanziWriterRenderer: renderer } = this.writer
    if (now) renderer?.render(now.state)
  }

  /** The engine judges every line but a single point, so nothing else may be left of this one. */
  private dropStroke(): void {
    const line = this.writer._quiz?._userStroke
    if (line) line.points.length = 1
    this.writer._quiz?.endUserStroke()
  }

  end(): void {
    this.writer.cancelQuiz()
    this.writer._renderState?.cancelAll()
    this.writer._hanziWriterRenderer?.destroy()
  }
}
