/** How good a score is; names the colour that it is shown in. */
export const scoreClass = (score: unknown): string => `score-${Number(score) >= 80 ? 'high' : Number(score) >= 60 ? 'middle' : 'low'}`

/** The last of five stars that a score lights, from 0; -1 for none. */
export function scoreStars(score: number): number {
  if (!(score > 0) || score > 100) return -1
  return [20, 40, 60, 90, 100].findIndex(limit => score <= limit)
}
