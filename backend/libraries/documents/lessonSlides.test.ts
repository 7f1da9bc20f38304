// @vitest-environment node
import { expect, test } from 'vitest'
import type { Term } from '../../content/books.ts'
import { type Text, textNamed, texts } from '../../content/texts.ts'
import { readText } from './exercises.ts'
import { lessonSlides } from './lessonSlides.ts'

/** The words of the slides with text: these two sizes are used for nothing else. */
const wordsOn = (slides: string[]) => slides.map(slide => [...slide.matchAll(/font-size="(?:36|46)"[^>]*>([^<]+)</g)].map(([, char]) => char).join('')).filter(Boolean)

/**
 * Collects the characters that have pinyin over them. It relies on the drawing order: a syllable
 * in Latin letters closes its text and group, and the text that follows directly begins with the
 * Han character below it.
 */
const pinyinOn = (slides: string[]) => new Set(slides.flatMap(slide => [...slide.matchAll(/>(\p{Script=Latin}+)<\/text><\/g><text[^>]*>(\p{Script=Han})</gu)].map(([, , character]) => character)))

test('slides end behind a sentence, or before what somebody says, and only paragraphs that don\'t fit on one are divided', () => {
  for (const text of texts.filter(({ words }) => words)) {
    const slides = wordsOn(lessonSlides(text, '', { grade_id: 1, term: 1 }))
    // Only the indents are taken out, so a lost, doubled or misplaced character shows up here.
    expect(slides.join('').replaceAll('\u3000', ''), text.name).toBe(text.paragraphs.map(([words]) => words).join(''))
    expect(slides.filter(words => !/[。！？：…—]”?$/.test(words)), text.name).toEqual([])
    // The first slide always begins a paragraph. A later one in prose that begins without the
    // indent goes on with a paragraph that was divided.
    const divided = text.kind === 'prose' ? slides.slice(1).filter(words => !words.startsWith('\u3000')) : []
    // Five lines of 17 places hold 85 cells, and the indent takes two of them.
    const long = text.paragraphs.filter(([words]) => words.length > 80)
    expect(divided.length, text.name).toBeLessThanOrEqual(long.length)
  }
})

test.each<[string, (text: Text, book: Term) => string[]]>([
  ['slides', (text, book) => lessonSlides(text, '', book)],
  ['reading card', (text, book) => readText(text, '', '', book)],
])('from the third grade on only what the lesson teaches has pinyin: %s', (_, draw) => {
  const text = textNamed('gua-di-li-de-yue-liang')
  const { write, know } = text.words!
  const spelled = (grade_id: number) => pinyinOn(draw(text, { grade_id, term: 1 }))
  expect([...spelled(3)].sort()).toEqual([...write, ...know].sort())
  // Counts different characters, since the helper returns a set.
  expect(spelled(2).size).toBeGreaterThan(100)
  // Without a word table nothing says what the lesson teaches, so the third grade gets the same
  // pinyin as the second.
  expect(pinyinOn(draw({ ...text, words: undefined }, { grade_id: 3, term: 1 }))).toEqual(spelled(2))
})
