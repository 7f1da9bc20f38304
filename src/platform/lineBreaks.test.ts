/*
 * Checks where withBreaks puts its spaces without width, made visible as bars, and that a second
 * pass adds none.
 */
import { expect, test } from 'vitest'
import { withBreaks } from './lineBreaks'

test.each([
  ['学习贵在坚持，别轻易放弃，继续练习吧！', '学习贵在坚持，|别轻易放弃，|继续练习吧！'],
  ['他说：“好！”然后走了……', '他说：|“好！”|然后走了……'],
  ['观沧海（节选）', '观沧海|（节选）'],
  ['只有 3 个字', '只有 3 个字'],
])('a line of "%s" may end at its marks', (text, shown) => {
  expect(withBreaks(text).replaceAll('\u200b', '|')).toBe(shown)
  expect(withBreaks(withBreaks(text))).toBe(withBreaks(text))
})
