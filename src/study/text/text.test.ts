/*
 * Checks the small helpers around a text with literal input: splitting it into cells and phrases,
 * reading syllables and tones, following the audio, and parsing and naming lists. The cases share
 * no state, so each can run alone.
 */
import { expect, test } from 'vitest'
import { bindPunctuation, phrasesOf, zipPinyin } from './cells'
import { findActiveSection } from './findActiveSection'
import { parseListParam, parseWordIds, splitIds } from './queryLists'
import { sectionsLabel } from './sectionsLabel'
import { formatClock, indexTimings, timingAt } from './timing'
import { splitPinyin, toneName, toneOf, withToneMark } from './tones'

// 𠮷 is two UTF-16 units but takes one entry. Counted by units, it would use up two, and 野 would
// get none.
test('later pinyin stays in its place behind a rare character', () => {
  expect(zipPinyin(['𠮷，', '野'], ['jí', '', 'yě'])).toEqual([[{ text: '𠮷', py: 'jí' }, { text: '，', py: '' }], [{ text: '野', py: 'yě' }]])
})

// The leading ， has no group to join and stands alone. In the second row “ and （ both wait for 看,
// while ” closes 书 before the next “ opens a group.
test.each([
  ['，春眠，”不', ['，', '春', '眠，”', '不']],
  ['说：“（看）书”“好', ['说：', '“（看）', '书”', '“好']],
])('marks stay with the character that they open before or close behind: %s', (line, groups) => {
  const cells = Array.from(line, text => ({ text, py: '' }))
  expect(bindPunctuation(cells).map(group => group.map(({ text }) => text).join(''))).toEqual(groups)
})

// The closing ” is bound to 乎？ first, so the break can't part them; the last group opens no empty
// phrase.
test('a verse is broken behind its marks only', () => {
  const phrases = phrasesOf(bindPunctuation(Array.from('子曰：“学而时习之，不亦说乎？”', text => ({ text }))))
  expect(phrases.map(phrase => phrase.flat().map(({ text }) => text).join(''))).toEqual(['子曰：', '“学而时习之，', '不亦说乎？”'])
})

// ü is expected as v, and the tone from a mark or a digit. 5 and no mark both give 0, and of two
// marks the first counts.
test.each([
  ['zhuāng', 'zh', 'uang', 1], ['ér', '', 'er', 2], ['lǜ', 'l', 'v', 4], ['lü', 'l', 'v', 0], ['hao3', 'h', 'ao', 3],
  [' Wǒ ', 'w', 'o', 3], ['ma5', 'm', 'a', 0], ['māmà', 'm', 'ama', 1], ['123', '', '', 3], ['', '', '', 0],
])('%s begins with "%s", ends in "%s" and has tone %i', (syllable, initial, final, tone) => {
  expect([splitPinyin(syllable), toneOf(syllable)]).toEqual([{ initial, final }, tone])
})

test('names of the tones', () => {
  expect([0, '3', 5, 2.5, '', null].map(toneName)).toEqual(['轻声', '三声', '声调', '声调', '声调', '声调'])
})

// The reference takes ü as v and the tone as a digit. Tone 5, ü with a digit, two characters or no
// reading leave the bare word.
test.each([
  [' 好 ', 'hǎo', '好(hao3)'], ['绿', 'lǜ', '绿(lv4)'], ['𠮷', 'ji2', '𠮷(ji2)'], ['好', 'hao5', '好'], ['绿', 'lü4', '绿'], ['你好', 'nǐ hǎo', '你好'], ['好', '', '好'],
])('%s read as %s is assessed as %s', (word, pinyin, reference) => {
  expect(withToneMark(word, pinyin)).toBe(reference)
})

// Entries follow their start, not their nesting. At 0.7 s the reading stands at 700 + 300 = 1000,
// which doesn't yet pass the entry at 1000; 0.71 s does.
test('the highlight goes 300 ms ahead of the reading', () => {
  const entries = indexTimings([[{ start: 0 }, { start: 2500 }], [{ start: 1000 }]])
  expect([0.7, 0.71, 2.2, 2.21].map(seconds => timingAt(entries, seconds))).toEqual([{ outer: 0, inner: 0 }, { outer: 1, inner: 0 }, { outer: 1, inner: 0 }, { outer: 0, inner: 1 }])
  expect(timingAt([], 5)).toEqual({ outer: -1, inner: -1 })
  expect([formatClock(65), formatClock(65.9, false), formatClock(4500), formatClock(-3), formatClock('x')]).toEqual(['01:05', '1:05', '75:00', '00:00', '00:00'])
})

test('the section under a line', () => {
  expect([0, 99, 100, 250, 999].map(line => findActiveSection([100, 250, 400], line))).toEqual([0, 0, 1, 2, 2])
  expect(findActiveSection([], 10)).toBe(0)
})

// Empty pieces are dropped from text but kept from arrays, which is why `['']` fails as an id.
// 9007199254740993 is beyond the safe integers. `5` is valid JSON but no array, so it is split as
// text.
test('lists from a page\'s address', () => {
  expect([splitIds('1%2C2,,3'), splitIds([1, '']), splitIds('%E0'), splitIds(undefined)]).toEqual([['1', '2', '3'], ['1', ''], ['%E0'], []])
  expect(parseWordIds(' 12,-3')).toEqual([12, -3])
  for (const wrong of ['1.5', 'a', '9007199254740993', ['']]) expect(() => parseWordIds(wrong)).toThrow('字词参数无效，请重新选择')
  expect([parseListParam('%5B1%2C%222%22%5D'), parseListParam('5'), parseListParam([1, 'a', true]), parseListParam(5)]).toEqual([[1, '2'], ['5'], [1, 'a'], []])
})

test('the paragraphs that were read', () => {
  expect([[], [1, 3], [1, 2, 3, 4, 5, 6, 7, 8, 9]].map(sectionsLabel)).toEqual(['全文', '第1,3自然段', '第1,2,3,4,5,6,7,8...共9个自然段'])
})
