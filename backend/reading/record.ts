import type { ReadingProgress } from '../../src/reading/report/records.ts'
import type { Whole } from '../family.ts'

/** One assessed character, as the app sends it and the reports give it back. */
export interface AssessedWord { Word: string, SuggestedScore: number, toneScore?: number, [detail: string]: unknown }

/** One recording of a reading. Fluency and completeness run from 0 to 1 here, and from 0 to 100 in reports. */
export interface ReadingSection {
  index: number
  score: number
  accuracy: number
  fluency: number
  completion: number
  duration: number
  words: AssessedWord[]
  /** The service never heard this, so the score is only what the app says. */
  isUnheard?: boolean
  /** Where the recording is kept, if the service made one. */
  sound?: string
}

export type ReadingKind = 'read' | 'recite'

export interface ReadingRecord {
  id: number
  kind: ReadingKind
  userid: number
  /** The child whose class it was read for. Other readings name none. */
  memberId?: number
  articleId: number
  title: string
  group: string
  /** Of a text outside the textbooks: "MorningReading" or "TongueTwister". */
  source?: string
  /** Recited for the plan that goes over a textbook's texts. */
  isReview?: boolean
  level: number
  /** The chosen paragraphs; none means the whole text. */
  paragraphs: number[]
  sections: ReadingSection[]
  /** All sections in one recording. */
  sound?: string
  /** The last section has been read. */
  complete: boolean
  /** The recordings hold something else, or only a small part of the text. */
  isOtherText?: boolean
  /** A class or a rival has it. */
  isGiven?: boolean
  /** The first of the finished ones that stayed as they were while this one went on with their parts. They are one reading: whatever that earns once has to ask for it. */
  goesOnFrom?: number
  at: number
  /** When the newest section was read. */
  doneAt?: number
}

/** Below this a character counts as weak, and up to the other as read wrongly or left out. */
const WEAK = 80
const WRONG = 60
export const isWeak = ({ SuggestedScore }: Partial<AssessedWord>) => Number(SuggestedScore) < WEAK
export const isWrong = ({ SuggestedScore }: Partial<AssessedWord>) => Number(SuggestedScore) <= WRONG

export const mean = (values: number[]) => values.length ? values.reduce((sum, value) => sum + value, 0) / values.length : 0

/** A section that is read again takes the place of its former reading. */
export function withSection(record: ReadingRecord, section: ReadingSection): ReadingRecord {
  const others = record.sections.filter(({ index }) => index !== section.index)
  return { ...record, sections: [...others, section].sort((a, b) => a.index - b.index) }
}

/** The scores of the whole record, 0 to 100, and its length in seconds. */
export function totals({ sections }: ReadingRecord) {
  const part = (value: (section: ReadingSection) => number) => Math.round(mean(sections.map(value)))
  return {
    score: part(section => section.score),
    accuracy: part(section => section.accuracy),
    fluency: part(section => 100 * section.fluency),
    completion: part(section => 100 * section.completion),
    duration: sections.reduce((sum, section) => sum + section.duration, 0),
  }
}

/** Whether the speech service has heard all of it. Only then it counts beside the readings of others. */
export const isHeard = ({ sections, isOtherText }: ReadingRecord) => !isOtherText && !sections.some(({ isUnheard }) => isUnheard)

export const UNIT = 'sync_unit'
/** Read from a book that goes with a textbook's units. There accuracy, fluency and completeness count alike, so half a text has a good score: no class and no contest takes it. */
export const isOfUnit = ({ group }: Pick<ReadingRecord, 'group'>) => group === UNIT

/** Fit to be set against the reading of a rival. Whoever has read only the first lines would win easily. */
export const canCompete = (record: ReadingRecord) => record.complete && isHeard(record) && !isOfUnit(record)

export const soundsOf = ({ sections }: Pick<ReadingRecord, 'sections'>) => sections.flatMap(({ sound }) => sound ?? [])

export const wordsOf = ({ sections }: ReadingRecord) => sections.flatMap(section => section.words)

/**
 * What follows the last character that was heard in a recording was never reached, and is no mistake. Only 0 points mean that nothing was heard:
 * a misread character looks otherwise like one that was left out.
 */
export const reachedWords = ({ sections }: ReadingRecord) =>
  sections.flatMap(({ words }) => words.slice(0, words.map(({ SuggestedScore }) => SuggestedScore > 0).lastIndexOf(true) + 1))

const weakCount = (record: ReadingRecord) => wordsOf(record).filter(isWeak).length

/** How a reading compares with the reader's last one of the same text. */
export const progress = (record: ReadingRecord, previous: ReadingRecord): Whole<ReadingProgress> => ({
  previous_score: totals(previous).score,
  previous_low_score_count: weakCount(previous),
  current_low_score_count: weakCount(record),
})
