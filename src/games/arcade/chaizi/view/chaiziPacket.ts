import type { GlyphData } from '@/literacy/strokes/glyphs'
import type { RenderCommand, Sent, ViewPacket } from '../../view/protocol'

/** The line of a stroke on the canvas, in CSS pixels. */
export interface StrokeTrack { points: readonly { x: number, y: number }[] }

export interface StrokeCommand extends RenderCommand {
  action: 'write'
  /** The stroke that is to be written. */
  index: number
}

/** What the view of the character is told. Strokes are numbers from 0, in the order of writing. */
export interface ChaiziRenderPacket extends ViewPacket {
  paused: boolean
  character: string
  glyph: GlyphData | null
  selected: readonly number[]
  hints: readonly number[]
  /** Oldest first. Each stays until its stroke has been written. */
  commands: readonly StrokeCommand[]
}

export type ChaiziMessage =
  /** The character stands there. */
  | { type: 'ready', points: readonly StrokeTrack[], width: number, height: number }
  /** There is nowhere to draw. */
  | { type: 'failure' }
  | { type: 'animated', command: number }
  /** The pupil tapped a stroke, or none of them: -1. */
  | { type: 'hit', index: number }

export type ChaiziEvent = Sent<ChaiziMessage>
