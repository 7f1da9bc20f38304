/*
 * Checks how one answer of the speech service becomes a word's record, and how the records of a
 * list become its summary. `reading` passes its numbers through `normalizeWordResult`, so the
 * summary tests work on the same form as the code does.
 */
import { expect, test } from 'vitest'
import { normalizeWordResult, summarizeWordRead, type WordReading } from './wordResult'

const word = (id: number, audio?: string) => ({ id, value: '光', py: 'guāng', audio })
const reading = (overall: number, waveTime: number): WordReading => ({ key: `read/${overall}.mp3`, info: normalizeWordResult({ overall, waveTime }) })

test('the answer for a word takes what is missing from its first character', () => {
  // 71.234 comes out as 71.23, since scores are rounded to two decimals.
  const characters = [{ refText: '光', hypothesis: '光', phn: 71.234, toneScore: 50, toneRef: 1, type: 'normal' }]
  const expected = { readText: '光', overall: 80, phn: 71.23, toneScore: 50, toneRef: 1, type: 'normal', refText: '光', audioUrl: '', waveTime: 0 }
  expect(normalizeWordResult({ overall: 80, characters })).toMatchObject(expected)
  expect(normalizeWordResult({ overall: 80, sentenceInfo: [{ characters }] })).toMatchObject(expected)
  // A field without a value is left out altogether, not kept as undefined.
  expect(normalizeWordResult({ overall: 80, characters })).not.toHaveProperty('phonemes')
})

test('a list that was read sums up its words', () => {
  const words = [word(1, 'https://voxbell.example:8080/cos/guang.mp3'), word(2)]
  // 1500 and 1400 ms make 2.9 s, cut down to 2; the mean of 80 and 90.5 is 85.25.
  const summary = summarizeWordRead(words, new Map([[0, reading(80, 1500)], [1, reading(90.5, 1400)]]))
  expect(summary).toMatchObject({ duration: 2, score: 85.25, words: [{ id: 1, audio: 'cos/guang.mp3', read_audio: 'read/80.mp3', overall: 80 }, { id: 2, audio: '' }] })
})

test('a list with a word left out has no summary', () => {
  // Position 1 has no reading, and one gap is enough to refuse the summary.
  expect(() => summarizeWordRead([word(1), word(2)], new Map([[0, reading(80, 1500)]]))).toThrow('请先完成全部字词跟读')
  expect(() => summarizeWordRead([], new Map())).toThrow('请先完成全部字词跟读')
})
