/*
 * Checks that scores follow reading order, so a repeated character keeps its own.
 */
import { expect, test } from 'vitest'
import type { AssessedWord } from '@/study/speech/result'
import { colorRows } from './coloredRows'

const row = (text: string) => [...text].map(character => ({ text: character, py: '' }))
const word = (Word: string, SuggestedScore: number, type?: string) => ({ Word, SuggestedScore, type }) as AssessedWord

test('every character gets the colour of its own reading', () => {
  // 没有 is nowhere in the rows, so it is skipped without moving the search on; ba1 is looked up as
  // bā and colours two cells.
  const words = [word('月', 90), word('没有', 10), word('月', 40), word('明', 82), word('光', 0, 'delete'), word('ba1', 50)]
  const colors = colorRows([row('月，月明'), row('光bā')], words, { ba1: 'bā' }).flat().map(({ color }) => color)
  expect(colors).toEqual([undefined, undefined, '#EB4713', '#03D16B', '#7B8794', '#EB4713', '#EB4713'])
})
