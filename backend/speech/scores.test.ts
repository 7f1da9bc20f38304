// @vitest-environment node
import { expect, test } from 'vitest'
import { readReference } from './reference.ts'
import { scoreReading } from './scores.ts'
import { toneMelodies } from './tones.ts'

const poem = readReference('床前明月光疑是地上霜').flat()
const clause = [0, 1, 2, 3, 4]
const second = clause.map(place => place + 5)

/** `spoken` names the character of each syllable, `times` when each is heard, and `tones` how. The last time counts. */
function scores(spoken: number[], times: number[], text = poem, tones: number[] = []) {
  const syllables = times.map((at, i) => ({ at, from: at - 0.15, to: at + 0.15, level: 0, clarity: 1, articulation: [], melody: tones[i] ? { ...toneMelodies[tones[i]], bend: 0 } : undefined }))
  const found = text.map((_, place) => syllables[spoken.lastIndexOf(place)])
  return scoreReading(text, found, { loudness: -20, contrast: 60, syllables }, 9)
}

/** `step` has the seconds from one syllable to the next. */
const fluency = (spoken: number[], step: number, text = poem, times = spoken.map((_, i) => i * step)) => scores(spoken, times, text).fluency

test('fluency tells who reads on from who halts after each character or begins a line again', () => {
  expect(fluency([...clause, ...second], 0.5)).toBeGreaterThan(90)
  expect(fluency([...clause, ...second], 0.8)).toBeLessThan(70)
  // A small child waits after each character. With less than 40 a right reading may have under 80 points, and can't be handed in.
  expect(fluency([...clause, ...second], 2)).toBeGreaterThan(40)
  // Nor does it hurry where one of them, a third tone, is heard as two syllables.
  expect(fluency([0, ...clause, ...second], 2, poem, [0, ...poem.map((_, i) => 2 * i + 0.1)])).toBeGreaterThan(40)
  expect(fluency([...clause, ...second.slice(0, 4), ...second], 0.5)).toBeLessThan(85)
})

test('a single character is no less fluent for being said again, but a word is for a pause in its middle', () => {
  expect([1, 3].map(times => fluency(Array(times).fill(0), 1, poem.slice(0, 1)))).toEqual([96, 96])
  expect(fluency([0, 1], 2, poem.slice(0, 2))).toBeLessThan(70)
})

test('who says each character of a text by itself is told of no single wrong tone, but of one tone throughout', () => {
  const right = poem.map(({ tone }) => tone!)
  const twoFall = right.map((tone, place) => place % 5 ? tone : 4)
  const lowTones = (tones: number[], step: number) =>
    scores([...tones.keys()], tones.map((_, i) => i * step), poem.slice(0, tones.length), tones).items.filter(({ tone }) => tone < 60).length
  expect([0.5, 2].map(step => [right, twoFall, right.map(() => 1)].map(tones => lowTones(tones, step)))).toEqual([[0, 2, 10], [0, 0, 10]])
  // Of a word each one counts.
  expect(lowTones(twoFall.slice(0, 4), 2)).toBe(1)
})
