import HanziWriter from 'hanzi-writer'
import type { HanziEvents, HanziRenderPacket } from './hanziWriterDriver'
import type { HanziRenderTarget } from './renderTarget'
import { marginOf } from './stillCharacter'

const BLACK = '#000000'
/** Of the pupil's own line, in the units of the character. */
const PEN_WIDTH = 32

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
  }

  show(): Promise<void> {
    return this.writer.setCharacter(this.packet.character)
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

  end(): void {
    this.writer.cancelQuiz()
    this.writer._renderState?.cancelAll()
    this.writer._hanziWriterRenderer?.destroy()
  }
}
