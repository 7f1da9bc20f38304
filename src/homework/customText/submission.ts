/*
 * Builds what is handed in for a text from the assessment results of its sections. Each section
 * keeps its own sound, scores and words, while the whole gets the mean scores, the summed duration
 * and all words in order.
 */
import type { AssessmentResult } from '@/study/speech/result'

/** What such a text earns once it is handed in. */
export const customPointsTask = (mode: string) => mode === 'recite' ? 'teach_yw_custom_recite' : 'teach_yw_custom_read'

const SCORES = ['SuggestedScore', 'PronAccuracy', 'PronCompletion', 'PronFluency'] as const

/**
 * 79.456 becomes 79.46.
 */
const twoDecimals = (value: number) => Math.round(100 * value) / 100
/**
 * An empty list gives 0, as it is divided by 1 instead of 0.
 */
const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / (values.length || 1)

type Scores = Record<typeof SCORES[number], number>

const roundedScores = (scored: Scores) => Object.fromEntries(SCORES.map(name => [name, twoDecimals(scored[name])])) as Scores

/**
 * A section without a result counts as 0, so 90 and a gap give 45.
 */
export const meanScore = (results: readonly (AssessmentResult | undefined)[]): number => average(results.map(result => result?.SuggestedScore ?? 0))

/** What the class gets of a text that was read or recited section by section. */
export function buildSubmission(homework_id: string, memberid: string, results: readonly AssessmentResult[]) {
  const sections = results.map(result => ({
    audio_url: result.tmp_audio_url,
    scoreinfo: { ...roundedScores(result), duration: result.duration, readtext: result.readtext },
    wordscore: result.Words.map(word => ({ ...word, ...roundedScores(word) })),
  }))
  // The mean is taken of the unrounded scores and rounded once. Sections weigh the same, however
  // long they are.
  const scoreinfo = Object.fromEntries(SCORES.map(name => [name, twoDecimals(average(results.map(result => result[name])))])) as Scores
  return {
    homework_id,
    memberid,
    duration: results.reduce((sum, { duration }) => sum + duration, 0),
    audio_url: sections[0]?.audio_url ?? '',
    score: scoreinfo.SuggestedScore,
    scoreinfo,
    wordscore: sections.flatMap(section => section.wordscore),
    sections,
  }
}
