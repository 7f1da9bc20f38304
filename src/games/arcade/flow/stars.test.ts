/*
 * Checks that the stars follow the share of known words and not the points, except that zero
 * points give none.
 */
import { expect, it } from 'vitest'
import { starsFor } from './stars'

const words = [...'一二三四五六七八九十'].map((word, id) => ({ id, word, pinyin: '', phonetic: '' }))

it.each([
  ['whoever knows nine of ten words', 9, 450, 3],
  ['whoever knows more than half of them', 6, 300, 2],
  ['whoever guesses, however many points that brings', 4, 2000, 1],
  ['a game without a point, which finishes no lesson', 0, 0, 0],
])('%s', (_, known, score, stars) => {
  // With `known` 9, `slice(9)` leaves one word with two mistakes.
  expect(starsFor(words, score, Object.fromEntries(words.slice(known).map(({ word }) => [word, 2])))).toBe(stars)
})
