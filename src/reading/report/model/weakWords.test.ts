/*
 * Checks which characters `pickWeakWords` chooses, in what order and with which reading, using
 * small catalogues made up for each case. `word` builds a scored character and `lesson` the
 * catalogue entries around it.
 */
import { expect, test } from 'vitest'
import type { CatalogEntry } from '@/study/lessons/catalog'
import { pickWeakWords } from './weakWords'

const word = (Word: string, SuggestedScore: number, more = {}) => ({ Word, SuggestedScore, ...more })
/**
 * The first item goes to level_one and the rest to level_two, so both lists must be searched. The
 * article entry in front must be skipped.
 */
const lesson = (...items: [number, string, string][]): CatalogEntry[] => {
  const [first, ...rest] = items.map(([id, value, py]) => ({ id, value, py }))
  return [{ type: 'articles', data: { id: 1, title: '', full_text: [] } }, { type: 'new_words', data: { level_one: [first], level_two: rest } }]
}
const values = (words: { value: string }[]) => words.map(({ value }) => value).join('')

/**
 * 79.9 is just weak enough and 80 no longer is. The comma, the pair 九九 and the NaN score must drop
 * out.
 */
const words = [['一', 70], ['二', 79.9], ['三', 80], ['四', 10], ['五', 70], ['六', 30], ['七', 20], ['四', 5], ['八', 60], ['，', 0], ['九九', 1], ['十', NaN]] as const

test('the five lowest below 80 remain, each once, equal ones in reading order', () => {
  const catalogs = lesson(...[...'一二三四五六七八'].map((value, i) => [i + 1, value, 'yī'] as [number, string, string]))
  const picked = pickWeakWords(words.map(([value, score]) => word(value, score)), { catalogs }, {})
  // Sorted, the scores run 5, 10, 20, 30, 60, 70, 70, 79.9. The second 四 is skipped, and 一 takes
  // the fifth place before 五 because the sort is stable.
  expect(values(picked)).toBe('四七六八一')
  expect(picked[0]).toEqual({ id: 4, value: '四', py: 'yī', tone: 1, score: 5 })
})

test.each([
  ['as the text reads it', ['cháng', 'zhǎng'], 2],
  ['as its first new word does, when the pinyin does not fit the text', ['zhǎng'], 1],
])('a character with several readings is practised %s', (_, text_py, id) => {
  const catalogs = lesson([1, '长', 'cháng'], [2, '长', 'zhǎng'])
  // 大长 has two characters, so a single pinyin doesn't fit and the reading falls back to the first
  // entry, id 1.
  const article = { full_text: ['大长'], text_py: text_py.length === 2 ? ['dà', 'zhǎng'] : text_py }
  expect(pickWeakWords([word('长', 50)], { catalogs }, article)).toMatchObject([{ id }])
})

test('further reading also brings characters that are no new words, a lesson does not', () => {
  const entries = lesson([7, '山', 'shān'])
  const read = [word('水', 10, { rawPinyin: 'shuǐ' }), word('山', 60)]
  expect(pickWeakWords(read, { catalogs: entries }, {})).toMatchObject([{ id: 7 }])
  // 水 scored worse, yet it comes second: the lesson's own words go first.
  expect(pickWeakWords(read, { catalogs_arr: entries }, {})).toMatchObject([{ id: 7 }, { id: 0, value: '水', py: 'shuǐ', tone: 3 }])
})
