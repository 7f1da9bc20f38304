import { randomUUID } from 'node:crypto'
import { compare } from './comparison.ts'
import { evaluation, withOrder } from './evaluation.ts'
import { AUDIBLE, ENOUGH_HEARD, ENOUGH_SYLLABLES, LONGEST_TEXT, ownText, QUIET_ROOM, TOO_SOFT } from './limits.ts'
import type { SpeechOrder } from './order.ts'
import { decodeRecording, isSpeechRecording } from './recording.ts'
import { readReference } from './reference.ts'
import { scoreReading } from './scores.ts'
import { SpeechRefusal, speechStatus } from './status.ts'
import { type Heard, hearSyllables } from './syllables.ts'

/** What the client says before it sends the sound. */
export interface ReadingTask { mode: string, refText: string, looseness: number }

/** What a deployment needs to know of real readings before it trusts the limits. */
export interface Figures { expected: number, heard: number, loudness: number, contrast: number, certainty?: number }

/** What the app tells who has read a single word and can't be judged by it. */
const audioTips = { soft: 90003, unclear: 90005, silent: 90007 } as const

function audioTip({ loudness, syllables }: Heard) {
  if (loudness < AUDIBLE) return audioTips.silent
  if (!syllables.length) return audioTips.unclear
  return loudness < TOO_SOFT ? audioTips.soft : undefined
}

/** Why a text can't be scored, if so. When in doubt, it can. */
function objection({ expected, heard, loudness, contrast, certainty = Infinity }: Figures) {
  if (loudness < AUDIBLE || !heard) return speechStatus.inaudible
  if (expected < ENOUGH_SYLLABLES) return
  const isNoisy = contrast < QUIET_ROOM
  if (isNoisy && heard < expected / 2) return speechStatus.tooNoisy
  if (certainty >= ownText(Math.min(expected, heard))) return
  if (isNoisy) return speechStatus.tooNoisy
  return heard < ENOUGH_HEARD ? undefined : speechStatus.anotherText
}

/** Scores one recording. Equal sounds get equal scores. `note` hears what was measured, also of a reading that is refused. */
export async function assess({ mode, refText, looseness }: ReadingTask, recording: Uint8Array, order: SpeechOrder = {}, note?: (figures: Figures) => void) {
  const sentences = refText.length > LONGEST_TEXT ? [] : readReference(refText)
  if (!sentences.length) throw new SpeechRefusal(speechStatus.unfitText)
  if (!isSpeechRecording(recording)) throw new SpeechRefusal(speechStatus.wrongFormat)

  const expected = sentences.flat()
  const heard = hearSyllables(await decodeRecording(recording), expected.length)
  const { found, certainty } = compare(expected, heard.syllables)
  const figures: Figures = { expected: expected.length, heard: heard.syllables.length, loudness: heard.loudness, contrast: heard.contrast, certainty }
  note?.(figures)

  // Who reads a single word is always answered: what was wrong with the sound stands beside the scores. A poem is none, whatever the client calls it.
  const isWord = mode === 'word' && expected.length < ENOUGH_SYLLABLES || expected.length === 1
  const isOrdered = Object.keys(order).length > 0
  const status = isWord || isOrdered ? undefined : objection(figures)
  if (status) throw new SpeechRefusal(status)

  const measured = { ...scoreReading(expected, found, heard, looseness), tip: isWord && !isOrdered ? audioTip(heard) : undefined }
  return { taskId: randomUUID(), waveTime: Math.round(heard.seconds * 1000), ...evaluation(mode, sentences, withOrder(measured, order)) }
}

export type Assessment = Awaited<ReturnType<typeof assess>>
