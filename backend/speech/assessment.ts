import { randomUUID } from 'node:crypto'
import { compare, type Comparison } from './comparison.ts'
import { listen } from './ear.ts'
import { evaluation, withOrder } from './evaluation.ts'
import { AUDIBLE, ENOUGH_HEARD, ENOUGH_SYLLABLES, FOLLOWED, LONGEST_TEXT, MUCH_MORE, ownText, QUIET_ROOM, TOO_SOFT } from './limits.ts'
import type { SpeechOrder } from './order.ts'
import { type Missed, NOTHING_MISSED } from './parts.ts'
import { behindInText, recognise } from './recognition.ts'
import { decodeRecording, isSpeechRecording } from './recording.ts'
import { readReference } from './reference.ts'
import { scoreReading } from './scores.ts'
import { spectrumOf } from './spectrum.ts'
import { SpeechRefusal, speechStatus } from './status.ts'
import { type Heard, hearSyllables } from './syllables.ts'

/** What the client says before it sends the sound. */
export interface ReadingTask { mode: string, refText: string, looseness: number }

/** What a deployment needs to know of real readings before it trusts the limits. */
export interface Figures {
  expected: number
  heard: number
  loudness: number
  contrast: number
  certainty?: number
  /** What the ear said, where it was asked: how far a single character, or the text, is behind what fits best. */
  behind?: number
}

/** What the app tells who has read a single word and can't be judged by it. */
const audioTips = { soft: 90003, unclear: 90005, silent: 90007 } as const

function audioTip({ loudness, syllables }: Heard) {
  if (loudness < AUDIBLE) return audioTips.silent
  if (!syllables.length) return audioTips.unclear
  return loudness < TOO_SOFT ? audioTips.soft : undefined
}

const isFollowed = ({ behind = Infinity }: Figures) => behind < FOLLOWED

/** Why a text can't be scored, if so. When in doubt, it can. */
function objection(figures: Figures) {
  const { expected, heard, loudness, contrast, certainty = Infinity } = figures
  if (loudness < AUDIBLE || !heard) return speechStatus.inaudible
  if (expected < ENOUGH_SYLLABLES) return
  const isNoisy = contrast < QUIET_ROOM
  if (isNoisy && heard < expected / 2) return speechStatus.tooNoisy
  if (certainty >= ownText(Math.min(expected, heard)) || isFollowed(figures)) return
  if (isNoisy) return speechStatus.tooNoisy
  return heard < ENOUGH_HEARD ? undefined : speechStatus.anotherText
}

/** Whether a text or half of it would be refused. With many more syllables than it has, something else was read, too. */
const isInDoubt = ({ found, whole }: Comparison, figures: Figures) =>
  whole && figures.heard < MUCH_MORE * figures.expected && (objection(figures) || whole.some((syllable, i) => syllable !== found[i]))

/** Scores one recording. Equal sounds get equal scores. `note` hears what was measured, also of a reading that is refused. */
export async function assess({ mode, refText, looseness }: ReadingTask, recording: Uint8Array, order: SpeechOrder = {}, note?: (figures: Figures) => void) {
  const sentences = refText.length > LONGEST_TEXT ? [] : readReference(refText)
  if (!sentences.length) throw new SpeechRefusal(speechStatus.unfitText)
  if (!isSpeechRecording(recording)) throw new SpeechRefusal(speechStatus.wrongFormat)

  const expected = sentences.flat()
  const isAlone = expected.length === 1
  const samples = await decodeRecording(recording)
  const spectrum = spectrumOf(samples)
  const heard = hearSyllables(samples, spectrum, expected.length)
  const compared = compare(expected, heard.syllables)
  const figures: Figures = { expected: expected.length, heard: heard.syllables.length, loudness: heard.loudness, contrast: heard.contrast, certainty: compared.certainty }

  // Who reads a single word is always answered: what was wrong with the sound stands beside the scores. A poem is none, whatever the client calls it.
  const isWord = mode === 'word' && expected.length < ENOUGH_SYLLABLES || isAlone
  const isOrdered = Object.keys(order).length > 0
  let missed: Missed | undefined
  const [first, last] = [heard.syllables[0], heard.syllables.at(-1)]
  if (isAlone && !isOrdered && first) ({ behind: figures.behind, missed } = recognise(listen(spectrum, first.from, last!.to), expected[0]))
  // Before a text or half of it is refused, the ear is asked, too. It can only decide for the reader.
  if (!isWord && !isOrdered && isInDoubt(compared, figures)) figures.behind = behindInText(listen(spectrum), expected)
  note?.(figures)

  const status = isWord || isOrdered ? undefined : objection(figures)
  if (status) throw new SpeechRefusal(status)

  const found = compared.whole && isFollowed(figures) ? compared.whole : compared.found
  const tip = isWord && !isOrdered ? audioTip(heard) : undefined
  const taskId = randomUUID()
  const tell = (missed?: Missed) => ({
    taskId,
    waveTime: Math.round(heard.seconds * 1000),
    ...evaluation(mode, sentences, withOrder({ ...scoreReading(expected, found, heard, looseness, missed), tip }, order)),
  })
  const isDoubted = missed && missed.initial + missed.final > 0
  return { ...tell(missed), ifBelieved: isDoubted ? tell(NOTHING_MISSED) : undefined }
}

/** `ifBelieved` is what a single character gets if the ear, which heard another one, isn't asked. */
export type Assessment = Awaited<ReturnType<typeof assess>>
