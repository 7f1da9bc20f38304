/*
 * Feeds small texts and scored words to `renderAssessedText` and compares its markup and counts.
 * Two scales meet here: the counted rating, cut at 60, 70 and 85, and the display, where a
 * character that was read turns red below 80.
 */
import { expect, test } from 'vitest'
import { renderAssessedText } from './assessedText'

const word = (Word: string, SuggestedScore: number, more = {}) => ({ Word, SuggestedScore, ...more })
const article = { title: '<春>', author: '孟浩然', author_age: '唐', full_text: ['春眠不觉晓，', '处处𠮷啼鸟。'] }

// The second 处 is searched behind the first, so 84 and 60 land on separate characters. 𠮷 scores
// 90, yet its type `delete` is asked before the score.
test('each word is coloured at its next place, and marks stay as they are', () => {
  const { content } = renderAssessedText(article, { words: [word('春', 86), word('处', 84), word('处', 60), word('𠮷', 90, { type: 'delete' })] })
  expect(content).toContain('<p class="one_p" style=""><span class="excellent" style="color:#000000">春</span>眠不觉晓，</p>')
  expect(content).toContain('<span class="normal" style="color:#03D16B">处</span><span class="wrong-char" style="color:#EB4713">处</span><span class="missing-char"')
  expect(content).toContain('">𠮷</span>啼鸟。</p>')
})

// Both rows give the last line order 3: the empty line gets 0, and the first exercise spans two
// lines. Lines left out are blanked at equal length, so 春 isn't found in 春风 and later offsets
// hold.
test.each([
  ['paragraphs', { full_text: ['春风', '', '春雨', '春雷'] }],
  ['exercises of several lines', { full_text: ['春', '风', '春雨', '春雷'], pinyin_text: [{ text: ['春', '风'] }, { text: ['春雨'] }, { text: ['春雷'] }] }],
])('only what was read is coloured, of %s', (_, text) => {
  const { content } = renderAssessedText(text, { words: [word('春', 50), word('雷', 50)], chosen: [3] })
  const wrong = (character: string) => `<span class="wrong-char" style="color:#EB4713">${character}</span>`
  expect(content).toContain(`<p class="one_p" style="">春雨</p><p class="one_p" style="">${wrong('春')}${wrong('雷')}</p>`)
})

// The second normal is 春 at 75, though its one span is red. `*` and NaN are skipped before
// counting.
test('ratings are counted even for words that the text does not have', () => {
  const words = [60, 70, 85, 86].map(score => word('山', score))
  const { content, ...analysis } = renderAssessedText(article, { words: [...words, word('*', 90), word('春', NaN), word('春', 75)] })
  expect(analysis).toEqual({ warn: ['山'], error_count: 1, warn_count: 1, normal_count: 2, excellent_count: 1 })
  expect(content.match(/<span/g)).toHaveLength(1)
})

test('a misread character of a poem shows how it is read', () => {
  const { content } = renderAssessedText({ ...article, category: '古诗' }, { words: [word('眠', 50, { pinyin: '<mián>' })] })
  expect(content).toContain('<ruby class="wrong-char" style="color:#EB4713">眠<rt>&lt;mián&gt;</rt></ruby>')
  expect(content).toContain('style="text-align:center;"')
})

// Offsets run on across phrases and lines: 闻 is at 8, so 2 within the phrase that begins at 6, and
// 夜 is at 12 + 1 for the line break.
test('a long line of verse breaks between its phrases', () => {
  const { content } = renderAssessedText({ full_text: ['春眠不觉晓，处处闻啼鸟。', '夜来'], style: 'center' }, { words: [word('闻', 90), word('夜', 90)] })
  const read = (character: string) => `<span class="excellent" style="color:#000000">${character}</span>`
  expect(content).toContain(`<span class="phrase">春眠不觉晓，</span><span class="phrase">处处${read('闻')}啼鸟。</span></p>`)
  expect(content).toContain(`<span class="phrase">${read('夜')}来</span>`)
})

// 84 is rated normal and reaches 80; at 79 the red would win even when reciting.
test('what was recited well enough keeps its colour', () => {
  expect(renderAssessedText(article, { words: [word('春', 84)], mode: 'recite' }).content).toContain('class="normal" style="color:inherit"')
})

// Without words the red sits on the paragraph itself, as there are no marks to carry it.
test('no markup gets through, and a record without results is red as a whole', () => {
  const { content } = renderAssessedText({ ...article, full_text: ['<img src=x>'] })
  expect(content).toContain('>&lt;春&gt;</p>')
  expect(content).toContain('>【唐】孟浩然</p><p class="one_p" style="color:#EB4713;">&lt;img src=x&gt;</p>')
  expect(renderAssessedText({}).content).toBe('')
})
