/** One assessed character, word or syllable, as the service tells it. */
export interface SpeechItem {
  refText?: string
  /** What was heard; holds "*" when nothing matched. */
  hypothesis?: string
  /** Pronunciation, 0 to 100. */
  phn?: number
  overall?: number
  fluency?: number
  /** Kind of error, such as "delete" or "replace". */
  type?: string
  pinyin?: string
  rawPinyin?: string
  tonePinyin?: string
  toneRef?: number | string
  toneScore?: number
  toneSoundLike?: number | string
  toneConfidence?: number
  phonemes?: SpeechPhoneme[]
  /** What was wrong with the recording of a single word: 90003 too soft, 90005 not clear, 90007 nobody heard. */
  audioInfo?: { tipId?: number | string }
}

/** `irphone` is 0 for an initial and 1 for a final. */
export interface SpeechPhoneme { phoneme: string, irphone: 0 | 1, score: number }

/**
 * Result of one recording. Scores run from 0 to 100.
 * In mode "word" the word's own text and scores stand here; `phonemes` and tones are then those of its weakest character.
 */
export interface SpeechEvaluationPayload extends SpeechItem {
  overall: number
  accuracy?: number
  integrity?: number
  /** Length of the assessed audio in milliseconds. */
  waveTime?: number
  audioUrl?: string
  taskId?: string
  characters?: SpeechItem[]
  sentenceInfo?: { characters?: SpeechItem[] }[]
  syllables?: SpeechItem[]
}

export function speechItems(payload: SpeechEvaluationPayload, mode: string): SpeechItem[] {
  if (mode === 'phoneme') return payload.syllables ?? []
  return payload.characters ?? (payload.sentenceInfo ?? []).flatMap(sentence => sentence.characters ?? [])
}
