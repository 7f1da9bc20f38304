import HanziWriter from 'hanzi-writer'
import type { HanziEvents, HanziRenderPacket } from './hanziWriterDriver'
import type { HanziRenderTarget } from './renderTarget'

const BLACK = '#000000'
// The engine's own margin is as wide on a small box as on a large one and leaves little of the character there.
const MARGIN = 0.08
/** Of the pupil's own line, in the units of the character. */
const PEN_WIDTH = 32

/** The stroke engine on one canvas, for one character. No other file knows what it looks like inside. */
export class StrokeWriter {
  private writer: HanziWriter

  constructor(target: HanziRenderTarget, { glyph, stroke, quiz }: HanziRenderPacket) {
    const { width, height, canvas } = target
    const drawn = stroke < 0 ? glyph : { ...glyph, strokes: glyph.strokes.slice(0, stroke + 1) }
    this.writer = new HanziWriter(canvas, {
      width,
      height,
      padding: Math.min(width, height) * MARGIN,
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
  }

  /** Draws the character, or an empty box for a quiz. */
  show = (character: string): Promise<void> => this.writer.setCharacter(character)

  animate = () => void this.writer.animateCharacter()
  loop = () => void this.writer.loopCharacterAnimation()
  pause = () => void this.writer.pauseAnimation()
  resume = () => void this.writer.resumeAnimation()

  quiz({ correct, mistake, complete }: Pick<HanziEvents, 'correct' | 'mistake' | 'complete'>): void {
    void this.writer.quiz({ onCorrectStroke: correct, onMistake: mistake, onComplete: complete })
  }

  /** Draws what the canvas showed before it got another size. */
  redraw(): void {
    const { _renderState: now, _hanziWriterRenderer: renderer } = this.writer
    if (now) renderer?.render(now.state)
  }

  end(): void {
    this.writer.cancelQuiz()
    this.writer._renderState?.cancelAll()
    this.writer._hanziWriterRenderer?.destroy()
  }
}
