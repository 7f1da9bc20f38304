import type { Voice } from './voice.ts'

/** A moment of a vowel, and where in it: -1 is its begin, 1 its end. */
export interface Note extends Voice { place: number }

/** The course of the pitch in semitones. */
export interface Melody {
  /** Where it lies against the speaker's middle. */
  height: number
  /** How far it rises from the middle of the vowel to its end. */
  slope: number
  /** How far its ends lie above its middle. */
  bend: number
}

const CLEAR = 0.6
const ENOUGH_NOTES = 4
/** Nobody's tones reach further from the middle; an octave does. */
const REACH = 10

export const median = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1]
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
const isClear = ({ clarity, pitches }: Note) => clarity > CLEAR && pitches.length > 0

export const speakersMiddle = (syllables: Note[][]) => median(syllables.flat().filter(isClear).map(({ pitches }) => pitches[0]))

/** What part of the pitch follows a shape, once its average is gone. */
function follows(notes: { place: number, pitch: number }[], shape: (place: number) => number) {
  const centre = sum(notes.map(({ place }) => shape(place))) / notes.length
  const offsets = notes.map(({ place }) => shape(place) - centre)
  return sum(notes.map(({ pitch }, i) => offsets[i] * pitch)) / sum(offsets.map(offset => offset ** 2))
}

export function melodyOf(notes: Note[], middle: number): Melody | undefined {
  const sung = notes.filter(isClear).flatMap(({ place, pitches }) => {
    const pitch = pitches.find(pitch => Math.abs(pitch - middle) < REACH)
    return pitch === undefined ? [] : { place, pitch: pitch - middle }
  })
  if (sung.length < ENOUGH_NOTES) return
  return {
    height: median(sung.map(({ pitch }) => pitch)),
    slope: follows(sung, place => place),
    bend: follows(sung, place => place ** 2),
  }
}
