/*
 * Draws the cells of buildReciteBlanks as plain strings, with an underscore for each hidden
 * character or word, and compares them for every kind of help.
 */
import { expect, test } from 'vitest'
import { buildReciteBlanks, type ReciteCell } from './blanks'
import type { ReciteHintType } from './hintModes'

const draw = (rows: ReciteCell[][]) => rows.map(row => row.map(({ text, hidden, space }) => (hidden ? '_' : text) + (space ? ' ' : '')).join(''))

// Clauses are counted on across paragraphs: in '一，二，三。' and '四，五。' they are 0 to 4, so 二 (1) and 四
// (3) are hidden.
test.each<[ReciteHintType, string[], string[]]>([
  ['first_char', ['你好吗？我很好。'], ['你__？我__。']],
  ['through_sentence', ['你好吗？我很好。'], ['你好吗？___。']],
  ['through_sentence', ['一，二。', '三，四。'], ['一，_。', '三，_。']],
  ['through_sentence', ['一，二，三。', '四，五。'], ['一，_，三。', '_，五。']],
  ['through_sentence', ['，一，', '二'], ['，一，', '_']],
  ['through_sentence', ['他说：“好。”', '“好。”他说。', '好。'], ['他说：“好。”', '“_。”他说。', '_。']],
  ['first_char', ['他说：“来  吧！”好(的)'], ['他_：“___！”好(_)']],
  ['first_char', ['　　你好。 '], ['你_。']],
  ['no_look', ['𠀀𠀁，好。'], ['__，_。']],
])('%s of %j', (type, paragraphs, expected) => {
  expect(draw(buildReciteBlanks(paragraphs, type, false))).toEqual(expected)
})

test('some characters are hidden at random, marks never', () => {
  // A character shows when its draw is above 0.3: 0.9 and 0.31 show 床 and 明, 0.3 and 0 hide 前 and
  // 月. Marks use up no draw.
  const draws = [0.9, 0.3, 0.31, 0]
  expect(draw(buildReciteBlanks(['床前，明月。'], 'romdom', false, () => draws.shift()!))).toEqual(['床_，明_。'])
})

test('of an exercise only the first word is given', () => {
  expect(draw(buildReciteBlanks(['bā  pó mǐ', 'dé tǔ'], 'through_sentence', true))).toEqual(['bā _ _', '_ _'])
})
