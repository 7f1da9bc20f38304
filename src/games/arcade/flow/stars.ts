import { knownStars } from '../../shared/knownStars'
import type { GameWord } from '../words/gameWords'

/** However many points speed or luck have brought, the known words count. Without a point the lesson isn't finished. */
export const starsFor = (words: readonly GameWord[], score: number, errors: Record<string, number>): number =>
  score ? knownStars(words.filter(({ word }) => !errors[word]).length, words.length) : 0
