import type { ReadingProgress } from '../records'

export type ProgressDetail =
  | { type: 'score', previousScore: number, currentScore: number, gain: number }
  | { type: 'error', fewer: number }

const LEAST_GAIN = 1
const LEAST_FEWER = 2

/** What got better since the last reading, if it is worth a word. */
export function progressFeedback(score: number | null, progress: ReadingProgress | null): ProgressDetail | null {
  if (score === null || !progress) return null
  const previousScore = progress.previous_score ?? NaN
  const fewer = (progress.previous_low_score_count ?? NaN) - (progress.current_low_score_count ?? NaN)
  // Half points are possible, and their difference may come with a long tail.
  const gain = Math.round((score - previousScore) * 100) / 100
  if (gain >= LEAST_GAIN) return { type: 'score', previousScore, currentScore: score, gain }
  return fewer >= LEAST_FEWER ? { type: 'error', fewer } : null
}
