/*
 * Turns the scored parts of a text into one record for the hand-in. Each part becomes a section
 * with its own rounded scores, and the record's scores are the averages over the parts.
 */
import type { AssessmentResult } from '../speech/result'
import type { Part, ReadingRecord } from './paper'

const SCORES = ['SuggestedScore', 'PronAccuracy', 'PronCompletion', 'PronFluency'] as const

/** All of a summary goes into the hand-in, under the same names. */
export const summaryFields = Object.fromEntries(['duration', 'audio_url', 'score', 'scoreinfo', 'wordscore', 'sections'].map(name => [name, name]))

const twoDecimals = (value: number) => Math.round(100 * value) / 100
/**
 * Without values this is 0 / 1 = 0, not NaN.
 */
const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / (values.length || 1)

type Scores = Record<typeof SCORES[number], number>

const roundedScores = (scored: Scores) => Object.fromEntries(SCORES.map(name => [name, twoDecimals(scored[name])])) as Scores

/** What is handed in of a text without a record of its own: the sum of its parts. */
export function summarise(parts: readonly Part[]): ReadingRecord {
  // Each part needs its result by now: the cast only quiets the compiler, and `Words.map` below
  // throws without one. `duration` comes last so that the part's own seconds win.
  const results = parts.map(({ result, seconds }) => ({ ...result as AssessmentResult, duration: seconds }))
  const sections = results.map(result => ({
    audio_url: result.tmp_audio_url,
    scoreinfo: { ...roundedScores(result), duration: result.duration, readtext: result.readtext },
    wordscore: result.Words.map(word => ({ ...word, ...roundedScores(word) })),
  }))
  // Averages the unrounded scores and rounds once. Long and short parts weigh the same: 80 and 91
  // give 85.5.
  const scoreinfo = Object.fromEntries(SCORES.map(name => [name, twoDecimals(average(results.map(result => result[name])))])) as Scores
  return {
    duration: results.reduce((sum, { duration }) => sum + duration, 0),
    audio_url: sections[0]?.audio_url ?? '',
    score: scoreinfo.SuggestedScore,
    scoreinfo,
    wordscore: sections.flatMap(section => section.wordscore),
    sections,
  }
}
