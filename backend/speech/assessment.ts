import { randomUUID } from 'node:crypto'
import { compare } from './comparison.ts'
import { listen, type Moment } from './ear.ts'
import { evaluation, withOrder } from './evaluation.ts'
import { AUDIBLE, ENOUGH_HEARD, ENOUGH_SYLLABLES, LONGEST_TEXT, LONGEST_WORD, MUCH_LEFT_OUT, ownText, QUIET_ROOM, TOO_SOFT } from './limits.ts'
import type { SpeechOrder } from './order.ts'
import { type Missed, recogniseCharacter } from './recognition.ts'
import { decodeRecording, isSpeechRecording, SAMPLE_RATE } from './recording.ts'
import { type Expected, readReference } from './reference.ts'
import { type ReadingScore, scoreReading } from './scores.ts'
import { type Spectrum, spectrumOf } from './spectrum.ts'
import { SpeechRefusal, speechStatus } from './status.ts'
import { type Heard, hearSyllables, loudestStretch, type Syllable } from './syllables.ts'
import { recogniseWord } from './wordRecognition.ts'

/** What the client says before it sends the sound. */
export interface ReadingTask { mode: string, refText: string, looseness: number }

/** What a deployment needs to know of real readings before it trusts the limits. */
export interface Figures {
  expected: number
  heard: number
  loudness: number
  contrast: number
  /** How far a text stands out from others, the same by the ear where that was asked, and how far it has to. */
  certainty?: number
  certaintyByEar?: number
  enough: number
  /** How far a single character, or a word for each of its characters, is behind what fits best. */
  behind?: number
}

/** What the app tells who has read a single word and can't be judged by it. */
const audioTips = { soft: 90003, unclear: 90005, silent: 90007 } as const

function audioTip({ loudness, syllables }: Heard) {
  if (!syllables.length) return loudness < AUDIBLE ? audioTips.silent : audioTips.unclear
  return loudness < TOO_SOFT ? audioTips.soft : undefined
}

/** Why a text can't be scored, if so. When in doubt, it can. */
function objection({ expected, heard, loudness, contrast, certainty = Infinity, certaintyByEar = 0, enough }: Figures) {
  if (loudness < AUDIBLE || !heard) return speechStatus.inaudible
  if (expected < ENOUGH_SYLLABLES) return
  const isNoisy = contrast < QUIET_ROOM
  if (isNoisy && heard < expected / 2) return speechStatus.tooNoisy
  if (Math.max(certainty, certaintyByEar) >= enough) return
  if (isNoisy) return speechStatus.tooNoisy
  return heard < ENOUGH_HEARD ? undefined : speechStatus.anotherText
}

/** Whether a text would be refused, or much of it would count as left out. */
const isInDoubt = (found: (Syllable | undefined)[], figures: Figures) =>
  figures.certainty !== undefined && (objection(figures) || found.filter(syllable => !syllable).length > MUCH_LEFT_OUT * found.length)

interface Hearing {
  heard: Heard
  /** For each expected item the syllable in which it was heard, if it was. */
  found: (Syllable | undefined)[]
  figures: Figures
  /** Why it can't be scored, if so. */
  status?: number
}

/** Lays what was heard over what is to be read. Of a text, for which the ear may be asked, it also tells whether that was read at all. */
function layOver(expected: Expected[], heard: Heard, ear: (() => Moment[]) | false): Hearing {
  const { syllables, loudness, contrast } = heard
  const { found, certainty } = compare(expected, syllables)
  const figures: Figures = { expected: expected.length, heard: syllables.length, loudness, contrast, certainty, enough: ownText(Math.min(expected.length, syllables.length)) }
  if (!ear) return { heard, found, figures }
  if (!isInDoubt(found, figures)) return { heard, found, figures, status: objection(figures) }
  // The ear refuses nobody, but where the text stands out there, that counts.
  const byEar = compare(expected, syllables, ear())
  figures.certaintyByEar = byEar.certainty
  return { heard, found: byEar.certainty! >= figures.enough ? byEar.found : found, figures, status: objection(figures) }
}

/** A child that turns away half-way is as soft as a radio. So where something of a text is missing, everybody in the room is heard. */
function hearReader(hear: (isAnybody: boolean) => Hearing, scoreOf: (hearing: Hearing) => ReadingScore) {
  const reader = hear(false)
  if (reader.found.length <= LONGEST_WORD || !reader.status && scoreOf(reader).integrity === 100) return reader
  const anybody = hear(true)
  return reader.status || !anybody.status && scoreOf(anybody).overall > scoreOf(reader).overall ? anybody : reader
}

/** Every row of so many syllables. */
const rowsOf = (syllables: Syllable[], length: number) => syllables.slice(length - 1).map((_, i) => syllables.slice(i, i + length))

/** In which syllables the text may have been read, and what the ear missed there, if it's asked. */
interface Try { found: Hearing['found'], missed?: Missed, behind?: number }

/** Children say "嗯…" before a character or a word and "读完了" after it, or correct themselves. */
function triesOf({ found, heard }: Hearing, expected: Expected[], spectrum?: Spectrum): Try[] {
  const { syllables } = heard
  if (expected.length > LONGEST_WORD) return [{ found }]
  const rows = [found, ...rowsOf(syllables, expected.length)]
  if (!spectrum || !syllables.length) return rows.map(found => ({ found }))
  if (expected.length === 1) return recogniseCharacter(listen(spectrum), syllables, expected[0]).map(({ syllable, ...told }) => ({ found: [syllable], ...told }))
  const told = recogniseWord(spectrum, heard, expected)
  return rows.map(found => ({ found, ...told }))
}

const bestOf = (tries: ReadingScore[]) => tries.reduce((best, next) => next.overall > best.overall ? next : best)

/** Scores one recording. Equal sounds get equal scores. `note` hears what was measured, also of a reading that is refused. */
export async function assess({ mode, refText, looseness }: ReadingTask, recording: Uint8Array, order: SpeechOrder = {}, note?: (figures: Figures) => void) {
  const sentences = refText.length > LONGEST_TEXT ? [] : readReference(refText)
  if (!sentences.length) throw new SpeechRefusal(speechStatus.unfitText)
  if (!isSpeechRecording(recording)) throw new SpeechRefusal(speechStatus.wrongFormat)

  const expected = sentences.flat()
  const isAlone = expected.length === 1
  const recorded = await decodeRecording(recording)
  const samples = isAlone ? loudestStretch(recorded) : recorded
  const spectrum = spectrumOf(samples)
  let moments: Moment[] | undefined
  const ear = () => moments ??= listen(spectrum)

  // Who reads a single word is always answered: what was wrong with the sound stands beside the scores. A poem is none, whatever the client calls it.
  const isWord = mode === 'word' && expected.length < ENOUGH_SYLLABLES || isAlone
  const isOrdered = Object.keys(order).length > 0
  const isText = !isWord && !isOrdered
  const scoreOf = ({ heard, found }: Pick<Hearing, 'heard' | 'found'>, missed?: Missed) => scoreReading(expected, found, heard, looseness, missed)

  const hear = (isAnybody: boolean) => layOver(expected, hearSyllables(samples, spectrum, expected.length, isAnybody), isText && ear)
  const hearing = hearReader(hear, scoreOf)
  const { heard, figures, status } = hearing
  const tries = triesOf(hearing, expected, isOrdered ? undefined : spectrum)
  const distances = tries.flatMap(({ behind }) => behind ?? [])
  if (distances.length) figures.behind = Math.min(...distances)
  note?.(figures)
  if (status) throw new SpeechRefusal(status)

  const tip = isWord && !isOrdered ? audioTip(heard) : undefined
  // Of all that was said, what scores best is meant.
  const scored = bestOf(tries.map(({ found, missed }) => scoreOf({ heard, found }, missed)))
  const believed = Math.max(...tries.map(({ found, missed }) => missed ? scoreOf({ heard, found }).overall : 0))
  return {
    taskId: randomUUID(),
    waveTime: Math.round(recorded.length / SAMPLE_RATE * 1000),
    ...evaluation(mode, sentences, withOrder({ ...scored, tip }, order)),
    ifBelieved: believed > scored.overall ? believed : undefined,
  }
}

/** `ifBelieved` is the score of a character or a word if the ear, which heard another one, isn't asked. It stands there only if it's higher. */
export type Assessment = Awaited<ReturnType<typeof assess>>
