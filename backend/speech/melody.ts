import type { Voice } from './voice.ts'

/** A moment of a vowel, and where in it: -1 is its begin, 1 its end. */
export interface Note extends Voice { place: number }

/** The course of the pitch in semitones. */
export interface Melody {
  /** Where it lies against the speaker's middle. In words by themselves nobody knows. */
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
    return pitch === undefined ? [] : { place, pitch }
  })
  return sung.length < ENOUGH_NOTES ? undefined : shapeOf(sung, middle)
}

const shapeOf = (sung: { place: number, pitch: number }[], middle: number): Melody => ({
  height: median(sung.map(({ pitch }) => pitch)) - middle,
  slope: follows(sung, place => place),
  bend: follows(sung, place => place ** 2),
})

/** A syllable that is heard moment by moment must have a pitch in most of them, and in so many. */
const VOICED_SHARE = 0.7
const ENOUGH_MOMENTS = 6
/** Where the voice has come away from the consonant. */
const ONSET = -0.84

/** The melody of a word's syllable, from the pitch of each of its moments. */
export function melodyOfLine(line: (number | undefined)[]): Melody | undefined {
  const middle = median(line.filter(pitch => pitch !== undefined))
  const sung = line.flatMap((pitch, at) => pitch === undefined || Math.abs(pitch - middle) > REACH ? [] : { at, pitch })
  if (sung.length < Math.max(ENOUGH_MOMENTS, VOICED_SHARE * line.length)) return
  const [first, last] = [sung[0].at, sung.at(-1)!.at]
  const notes = sung.map(({ at, pitch }) => ({ place: 2 * (at - first) / (last - first) - 1, pitch })).filter(({ place }) => place > ONSET)
  return { ...shapeOf(notes, middle), height: NaN }
}
