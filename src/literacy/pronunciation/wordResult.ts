import type { SpeechEvaluationPayload, SpeechItem } from '@/study/speech/payload'
import type { WordItem } from '../words/wordItem'

/** How one character or word was read. Scores run from 0 to 100 and have two decimals. */
export interface WordAssessmentInfo extends Pick<SpeechItem, 'toneRef' | 'toneSoundLike' | 'toneConfidence' | 'type' | 'rawPinyin' | 'phonemes' | 'audioInfo'> {
  taskId: string
  /** What the service heard. */
  readText: string
  overall: number
  phn: number
  toneScore: number
  pinyin: string
  refText: string
  /** Length of the recording in milliseconds. */
  waveTime?: number
  /** Where the service keeps the recording for a while. */
  audioUrl: string
}

export interface WordReading {
  /** Where our storage keeps the recording. */
  key: string
  info: WordAssessmentInfo
}

export const twoDecimals = (value: unknown): number => Math.round((Number(value) || 0) * 100) / 100

/** The fields that have a value. */
export function present<Fields extends object>(fields: Fields): Partial<Fields> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined && value !== null)) as Partial<Fields>
}

/** Brings the service's answer for one word into the form that records keep. */
export function normalizeWordResult(payload: SpeechEvaluationPayload): WordAssessmentInfo {
  const item: SpeechItem = payload.characters?.[0] ?? payload.sentenceInfo?.[0]?.characters?.[0] ?? {}
  return {
    taskId: payload.taskId ?? '',
    readText: payload.hypothesis ?? item.hypothesis ?? '',
    overall: twoDecimals(payload.overall ?? item.overall),
    phn: twoDecimals(payload.phn ?? item.phn),
    toneScore: twoDecimals(payload.toneScore ?? item.toneScore),
    pinyin: payload.pinyin ?? item.pinyin ?? '',
    refText: payload.refText ?? item.refText ?? '',
    waveTime: Number(payload.waveTime) || 0,
    audioUrl: payload.audioUrl ?? '',
    ...present({
      toneRef: payload.toneRef ?? item.toneRef,
      toneSoundLike: payload.toneSoundLike ?? item.toneSoundLike,
      phonemes: payload.phonemes ?? item.phonemes,
      audioInfo: payload.audioInfo ?? item.audioInfo,
      toneConfidence: item.toneConfidence ?? payload.toneConfidence,
      type: item.type ?? payload.type,
      rawPinyin: item.rawPinyin ?? payload.rawPinyin,
    }),
  }
}

const withoutHost = (address = ''): string => address.replace(/^(?:https?|ftp):\/\/[^/]*\/?/i, '')

/** What is kept of a whole list that was read aloud. `results` goes by the words' positions. */
export function summarizeWordRead(words: readonly WordItem[], results: ReadonlyMap<number, WordReading>) {
  const rows = words.map((word, position) => {
    const result = results.get(position)
    if (!result) throw new Error('请先完成全部字词跟读')
    // The service may have been asked for the word with its tone, such as "思(si1)".
    return { id: word.id, py: word.py, read_audio: result.key, audio: withoutHost(word.audio), ...result.info, refText: word.value }
  })
  if (!rows.length) throw new Error('请先完成全部字词跟读')

  const sum = (value: (row: typeof rows[number]) => number) => rows.reduce((total, row) => total + value(row), 0)
  const mean = (value: (row: typeof rows[number]) => number) => twoDecimals(sum(value) / rows.length)
  return {
    duration: Math.floor(sum(row => row.waveTime ?? 0) / 1000),
    score: mean(row => row.overall),
    tone_score: mean(row => row.toneScore),
    phn_score: mean(row => row.phn),
    words: rows,
  }
}
