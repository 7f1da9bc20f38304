import type { GameWord } from '../words/gameWords'

/** Of all words, so many were answered without an error or a hint. */
const THREE = 0.9
const TWO = 0.6

/** Stars tell how well the words are known, however many points speed or luck have brought. Without a point the lesson isn't finished. */
export function starsFor(words: readonly GameWord[], score: number, errors: Record<string, number>): number {
  if (!score) return 0
  const known = words.filter(({ word }) => !errors[word]).length / words.length
  return known >= THREE ? 3 : known >= TWO ? 2 : 1
}
