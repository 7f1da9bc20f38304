/*
 * Follows a text from its raw fields to the sections that a pupil records. Most cases go through
 * divide(), which numbers the paragraphs first and then groups the chosen ones, as the orders only
 * have a meaning after empty paragraphs are dropped. The rest check the time limits, the
 * homework's paragraphs, the stars and the ids.
 */
import { expect, test } from 'vitest'
import { normalizeArticle, type TextbookArticle } from './article'
import { uniquePositiveIds } from './ids'
import { assessmentDurationMs } from './limits'
import { scoreStars } from './scoreLooks'
import { practiceParagraphs } from './paragraphs'
import { ReadingService } from './readingService'
import { buildAssessmentSections } from './sections'

const article = (full_text: string[], more: Partial<TextbookArticle> = {}): TextbookArticle => ({ id: 1, title: '课文', full_text, ...more })
const long = (length: number) => '读'.repeat(length)

function divide(text: TextbookArticle, orders?: number[]) {
  const paragraphs = practiceParagraphs(text)
  return buildAssessmentSections(text, paragraphs, orders ?? paragraphs.map(({ order }) => order))
}
const lengths = (text: TextbookArticle, orders?: number[]) => divide(text, orders).map(({ refText }) => refText.length)

// 100 + 150 = 250 characters stay together, but 150 + 150 = 300 are already parted. A paragraph is
// never cut, so one of 420 is a section of its own.
test.each([
  [[100, 150, 60], [250, 60]],
  [[150, 150], [150, 150]],
  [[420, 10], [420, 10]],
  [[10, 420], [10, 420]],
])('paragraphs of %j characters are read in sections of %j', (paragraphs, sections) => {
  expect(lengths(article(paragraphs.map(long)))).toEqual(sections)
})

test('there is no section without a word to read', () => {
  expect(lengths(article([long(299), '……']))).toEqual([299])
  expect(lengths(article(['……', '', '123']))).toEqual([])
})

test('what is read is the Chinese of the text, whatever else stands in it', () => {
  // The pinyin counts characters, not UTF-16 units: 𠮷 takes two units but one entry, so "fēi" at
  // index 9 still meets 飞.
  const [section] = divide(article(['第1课：𠮷bird飞，来了！'], { text_py: ['dì', '', 'kè', '', 'jí', '', '', '', '', 'fēi'] }))
  expect(section!.refText).toBe('第课飞来了')
  expect(section!.s_arr).toEqual(['第1课：𠮷bird飞，来了！'])
  expect(section!.s_text_py[0]!.slice(4, 10)).toMatchObject([{ text: '𠮷', py: 'jí' }, {}, {}, {}, {}, { text: '飞', py: 'fēi' }])
})

test('chosen paragraphs are counted without the empty ones and read in the order of the text', () => {
  // The empty paragraph gets no number, so "2" means 乙. A short text ignores the choice and is
  // read whole.
  const text = article(['甲', '', '乙', '丙'], { recite_section: '2' })
  expect(practiceParagraphs(text).map(({ order, text, fullBack }) => [order, text, fullBack])).toEqual([[1, '甲', false], [2, '乙', true], [3, '丙', false]])
  expect(divide(text, [3, 1])[0]!.refText).toBe('甲丙')
  expect(divide({ ...text, is_short_article: 1 }, [3])[0]!.refText).toBe('甲乙丙')
})

test.each([[[2, 4]], ['2,4']])('the paragraphs of a homework may come as %j', async (sections) => {
  const service = new ReadingService({ request: async () => ({ data: { sections } }) } as never, {} as never, {} as never)
  expect((await service.sections(7)).sections).toEqual([2, 4])
})

test('pinyin exercises are read one by one and shown as they are printed', () => {
  const exercise = (text: string[], refText: string) => ({ text, refText, mode: 8, zy_mode: 'phoneme' })
  // The double space must shrink to one, or an empty word would stand between a1 and a2 and a2
  // would miss its "á". The blank exercise gives no section.
  const lesson = article(['ā', 'á', 'bā'], { pinyin_text: [exercise(['ā', 'á'], 'a1  a2'), exercise([' '], ' '), exercise(['bā'], 'ba1')] })
  const sections = divide(lesson, [3, 2, 1])
  expect(sections.map(({ refText, refMap, zy_mode }) => [refText, refMap, zy_mode])).toEqual([['a1 a2', { a1: 'ā', a2: 'á' }, 'phoneme'], ['ba1', { ba1: 'bā' }, 'phoneme']])
})

test('a lesson of several exercises is no short text, but has its short limit', () => {
  const exercises = (count: number) => article([], { is_short_article: 1, pinyin_text: Array.from({ length: count }, () => ({ text: ['ā'], refText: 'a1' })) })
  const texts = [exercises(2), exercises(1), article([], { is_short_article: 1 }), article([])].map(normalizeArticle)
  // Exercises are looked at before the short text, so even a single one has 59 seconds, not 119.
  expect(texts.map(text => [!!text.is_short_article, assessmentDurationMs(text)])).toEqual([[false, 59_000], [true, 59_000], [true, 119_000], [false, 239_000]])
})

test('stars and ids', () => {
  // Each limit belongs to the lower star: 20 gives 0, 20.5 gives 1.
  expect([0, 20, 20.5, 60, 90, 90.5, 100, 101, NaN].map(scoreStars)).toEqual([-1, 0, 1, 2, 3, 4, 4, -1, -1])
  expect(uniquePositiveIds('3,1,3,0,-2,a, 2,2.5')).toEqual([3, 1, 2])
  // A bare number is neither a list nor a text, so it gives no ids.
  expect(uniquePositiveIds(3)).toEqual([])
})
