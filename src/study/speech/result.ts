/*
 * Turns the speech service's answer into the shape that records keep. `toAssessmentResult`
 * converts the values of the whole reading, has `speechItems` choose the list that fits the mode,
 * and passes each item to `toAssessedWord`. Fluency and completion are brought to a scale of 0 to
 * 1, while accuracy and score stay as they come. Missing values get defaults, and these differ
 * between the whole reading and a single item.
 */
import { type SpeechEvaluationPayload, type SpeechItem, speechItems } from './payload'

/**
 * Fields taken over unchanged, and only where the item has them. `toneConfidence` is not among
 * them because it can fall back to the payload's.
 */
const COPIED = ['type', 'pinyin', 'rawPinyin', 'tonePinyin', 'toneRef', 'toneScore', 'toneSoundLike', 'phonemes', 'audioInfo'] as const

/** One character of a record. Accuracy and score run from 0 to 100, fluency and completion from 0 to 1. */
export interface AssessedWord extends Pick<SpeechItem, typeof COPIED[number] | 'toneConfidence'> {
  Word: string
  /** "*" where nothing that was heard matched. */
  ReadText: string
  PronAccuracy: number
  SuggestedScore: number
  PronFluency: number
  /**
   * Only 0 or 1 here, unlike the completion of the whole reading.
   */
  PronCompletion: number
}

/** What records, reports and homework keep of one reading; the names are those of the server. */
export interface AssessmentResult {
  readtext: string
  /** Seconds, with fraction. */
  duration: number
  tmp_audio_url: string
  TaskId?: string
  PronAccuracy: number
  SuggestedScore: number
  PronFluency: number
  PronCompletion: number
  Words: AssessedWord[]
}

/**
 * The limit itself isn't enough: an overall score of 45 gives completion 0, and 45.5 gives 1.
 */
const COMPLETE_ABOVE = 45

/**
 * Without a value, fluency counts as 0 but integrity as 100, so completion becomes 1. In a single
 * item missing fluency counts as full. A `waveTime` of 2500 becomes a duration of 2.5.
 */
export function toAssessmentResult(payload: SpeechEvaluationPayload, mode: string): AssessmentResult {
  return {
    readtext: payload.hypothesis ?? '',
    duration: (payload.waveTime ?? 0) / 1000,
    tmp_audio_url: payload.audioUrl ?? '',
    ...(payload.taskId !== undefined && { TaskId: payload.taskId }),
    PronAccuracy: payload.accuracy ?? 0,
    SuggestedScore: payload.overall ?? 0,
    PronFluency: (payload.fluency ?? 0) / 100,
    PronCompletion: (payload.integrity ?? 100) / 100,
    Words: speechItems(payload, mode).map(item => toAssessedWord(item, payload, mode)),
  }
}

function toAssessedWord(item: SpeechItem, payload: SpeechEvaluationPayload, mode: string): AssessedWord {
  const refText = item.refText ?? ''
  const toneConfidence = item.toneConfidence ?? payload.toneConfidence
  const word: AssessedWord = {
    Word: mode === 'phoneme' ? refText.trim() : refText,
    ReadText: mode === 'phoneme' ? '' : readText(item),
    PronAccuracy: item.phn ?? 0,
    SuggestedScore: item.overall ?? 0,
    PronFluency: (item.fluency ?? 100) / 100,
    PronCompletion: (item.overall ?? 0) > COMPLETE_ABOVE ? 1 : 0,
  }
  for (const name of COPIED) {
    if (item[name] !== undefined) Object.assign(word, { [name]: item[name] })
  }
  if (toneConfidence !== undefined) word.toneConfidence = toneConfidence
  return word
}

/**
 * One "*" anywhere marks the whole item as unmatched: "*千" becomes "*".
 */
const readText = ({ hypothesis = '' }: SpeechItem) => hypothesis.includes('*') ? '*' : hypothesis
