import { randomUUID } from 'node:crypto'
import { evaluation, withOrder } from './evaluation.ts'
import type { SpeechOrder } from './order.ts'
import { decodeRecording, isSpeechRecording } from './recording.ts'
import { readReference } from './reference.ts'
import { audioTip, isAudible, scoreReading } from './scores.ts'
import { hearSyllables } from './syllables.ts'

/** What the client says before it sends the sound. */
export interface ReadingTask { mode: string, refText: string, looseness: number }

export const speechStatus = { nothingToRead: 10002, tokenSpent: 11015, wrongFormat: 13021, inaudible: 23104 } as const

export class SpeechRefusal extends Error {
  constructor(readonly status: number) {
    super(`speech status ${status}`)
  }
}

/** Scores one recording. Equal sounds get equal scores. */
export async function assess({ mode, refText, looseness }: ReadingTask, recording: Uint8Array, order: SpeechOrder = {}) {
  const sentences = readReference(refText, mode)
  if (!sentences.length) throw new SpeechRefusal(speechStatus.nothingToRead)
  if (!isSpeechRecording(recording)) throw new SpeechRefusal(speechStatus.wrongFormat)

  const heard = hearSyllables(await decodeRecording(recording))
  const expected = sentences.flat()
  const isOrdered = order.overall !== undefined || order.items
  // Who reads a single word is always answered: what was wrong with the sound stands beside the scores.
  const isWord = mode === 'word' || expected.length === 1
  if (!isOrdered && !isWord && !isAudible(heard)) throw new SpeechRefusal(speechStatus.inaudible)

  const measured = { ...scoreReading(expected, heard, looseness), tip: isWord && !isOrdered ? audioTip(heard) : undefined }
  return { taskId: randomUUID(), waveTime: Math.round(heard.seconds * 1000), ...evaluation(mode, sentences, withOrder(measured, order)) }
}
