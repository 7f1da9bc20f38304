/*
 * Checks how answers about levels, words and stored reports are read, and how levels open one
 * after another. A stub feeds raw data to `PolyphoneApi`, and each refused case expects the
 * promise to reject instead of giving partial data. The last test needs no stub, since it works on
 * plain level objects.
 */
import { expect, it, vi } from 'vitest'
import { levelDataError, PolyphoneApi } from './polyphoneApi'
import { isLevelUnlocked, type PolyphoneLevel, polyphoneProgress } from './polyphoneLevels'

/**
 * The word gets an id other than the level's, so mixing up the two would not go unnoticed.
 * `is_done` is `unknown` so that marks of a wrong type can be passed in.
 */
const row = (id: number, level_no: number, char = '长', is_done: unknown = 0) => ({ id, level_no, is_done, word: { id: 500 + id, word: char } })
const chapter = (pinyin_count: number, ...levels: object[]) => ({ pinyin_count, levels })

/**
 * The same data stands behind both sources: `request` wraps it in `data`, as `list` and `word`
 * expect, while `create` resolves to it directly.
 */
function answering(data: unknown) {
  const client = { request: vi.fn().mockResolvedValue({ data }) }
  return new PolyphoneApi(client as never, { create: vi.fn().mockResolvedValue(data) })
}

it('counts the levels over all chapters, which come in the order of their readings', async () => {
  // Chapters and levels both arrive out of order. 𠮷 takes two UTF-16 units but is one character,
  // so it passes only if code points are counted. The chapter with four readings has no levels and
  // drops out.
  const chapters = await answering({ list: [chapter(3, row(7, 1, '着')), chapter(2, row(5, 2, '乐'), row(6, 1, ' 𠮷 ', 1)), chapter(4)] }).list()
  expect(chapters.map(({ id, levels }) => [id, levels.map(({ index, char, done }) => [index, char, done])]))
    .toEqual([['two', [[1, '𠮷', true], [2, '乐', false]]], ['three', [[3, '着', false]]]])
  expect(await answering({ list: [chapter(2)] }).list()).toEqual([])
})

// Six readings are refused although that chapter is empty, because the count is checked before
// empty chapters are dropped.
it.each<[string, unknown]>([
  ['nothing', null],
  ['two chapters of one kind', { list: [chapter(2), chapter(2)] }],
  ['a character with one reading', { list: [chapter(1, row(1, 1))] }],
  ['a character with six readings', { list: [chapter(6)] }],
  ['an id as a text', { list: [chapter(2, { ...row(1, 1), id: '1' })] }],
  ['a mark as a text', { list: [chapter(2, row(1, 1, '长', '1'))] }],
  ['a mark that isn\'t a number', { list: [chapter(2, row(1, 1, '长', true))] }],
  ['two characters', { list: [chapter(2, row(1, 1, '长江'))] }],
  ['a level that stands twice', { list: [chapter(2, row(1, 1)), chapter(3, row(1, 1))] }],
  ['a number that stands twice', { list: [chapter(2, row(1, 1), row(2, 1))] }],
])('refuses a list of levels with %s', async (_, data) => {
  await expect(answering(data).list()).rejects.toThrow(levelDataError)
})

const level = { id: 1, wordId: 9, char: '好', readingCount: 2 } as PolyphoneLevel
/**
 * The character stands at places 1 and 3 with one reading, and the comma between has an empty
 * syllable.
 */
const item = { id: 9, word: '好', pinyin_count: 2, pinyins: ['hǎo', 'hào'], words: [{ word: '你好，好人', pinyin: ['nǐ', 'hǎo', '', 'hǎo', 'rén'] }] }
const withWord = (word: string, ...pinyin: unknown[]) => ({ ...item, words: [...item.words, { word, pinyin }] })

it('finds the reading of each word, also where a reading has none', async () => {
  const { entry, pinyin, words } = await answering(withWord('好人', ' hǎo', 'rén')).word(level)
  expect(entry.readings).toEqual([{ pinyin: 'hǎo', words: ['你好，好人', '好人'] }, { pinyin: 'hào', words: [] }])
  expect(pinyin.get('好人')).toEqual(['hǎo', 'rén'])
  expect(words.map(({ readingIndex }) => readingIndex)).toEqual([0, 0])
})

// The last case would pass alone, since both its syllables for 好 are hào; it fails only against
// the same word listed earlier with hǎo.
it.each<[string, unknown]>([
  ['another character', { ...item, word: '长' }],
  ['one reading twice', { ...item, pinyins: ['hǎo', 'hǎo'] }],
  ['no words', { ...item, words: [] }],
  ['a word without the character', withWord('大人', 'dà', 'rén')],
  ['a word in which it has two readings', withWord('好好', 'hǎo', 'hào')],
  ['a syllable that is missing', withWord('好人', 'hǎo', '')],
  ['a reading that has no bin', withWord('好人', 'hao', 'rén')],
  ['one word with other syllables', withWord('你好，好人', 'nǐ', 'hào', '', 'hào', 'rén')],
])('refuses a level with %s', async (_, data) => {
  await expect(answering(data).word(level)).rejects.toThrow(levelDataError)
})

// Zero fails the general check for positive integers, and four the limit on stars, hence two
// messages.
it('takes one to three stars from the server', async () => {
  const store = (stars: number) => answering({ id: 3, duration: 20, stars }).create({} as never)
  expect(await store(3)).toEqual({ id: 3, duration: 20, stars: 3 })
  await expect(store(0)).rejects.toThrow(levelDataError)
  await expect(store(4)).rejects.toThrow('报告数据异常，请重试保存')
})

it('opens one level after the other, and stays at the last one', () => {
  // Ids differ from indexes, so confusing them would show. With levels 1 and 2 done, level 3 opens
  // through its neighbour, and 4 stays shut.
  const levels = [1, 2, 3, 4, 5].map(index => ({ id: index * 10, index, done: index < 3 }) as PolyphoneLevel)
  const { cleared, currentId } = polyphoneProgress(levels)
  expect([cleared, currentId]).toEqual([[10, 20], 30])
  expect(levels.filter(each => isLevelUnlocked(each, cleared, levels)).map(({ index }) => index)).toEqual([1, 2, 3])
  expect(polyphoneProgress(levels.map(each => ({ ...each, done: true }))).currentId).toBe(50)
  expect(polyphoneProgress([]).currentId).toBeNull()
})
