// @vitest-environment node
import { readFileSync } from 'node:fs'
import { inflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { type Text, textNamed, texts } from '../../content/texts.ts'
import { breakLines } from '../lines.ts'
import { page } from './drawing.ts'
import { recallText, spellWords, trickyPaper } from './exercises.ts'
import { pdf } from './pdf.ts'

const wordsOn = (pages: string[]) => pages.flatMap(page => [...page.matchAll(/<text[^>]*>([^<]*)</g)].map(([, words]) => words!))

/** What is asked, and what the answers say. */
function sheetOf(draw: typeof recallText, text: Text) {
  const pages = draw(text, 'sheet', '')
  const answers = pages.findIndex(page => page.includes('sheet\u3000答案'))
  return { asked: wordsOn(pages.slice(0, answers)), answers: wordsOn(pages.slice(answers)) }
}

const lessons = texts.filter(({ words }) => words)

test.each(lessons.filter(({ kind }) => kind === 'prose'))('nothing on the sheet of $name tells the missing words', (text) => {
  const { asked, answers } = sheetOf(recallText, text)
  const missing = answers.flatMap(line => /^（\d+）(.+)/.exec(line)?.[1]!.split('\u3000') ?? [])
  expect(missing.length).toBeGreaterThan(0)
  expect(missing.filter(word => asked.join('').includes(word) || text.title[0].includes(word))).toEqual([])
})

test('words are spelled with characters that the lesson teaches to write, the others stand there', () => {
  const { asked, answers } = sheetOf(spellWords, textNamed('deng-guan-que-lou'))
  expect(asked.filter(Boolean).join(' ')).toContain('mù guāng 光 gèng jiā 加')
  expect(answers).toContain('目光\u3000更加\u3000尽力\u3000高层')
  // 鸳 and 鸯 stand in one word only.
  expect(sheetOf(spellWords, textNamed('jue-ju')).answers.filter(line => line.includes('：'))).not.toContainEqual(expect.stringMatching(/^[鸳鸯]：/))
})

test('sentences from the typo hunt are printed with a font that has all their characters', () => {
  const font = readFileSync(new URL('../../assets/fonts/characters.txt', import.meta.url), 'utf8')
  const printed = [1, 2, 3, 4, 5, 6].flatMap(grade_id => [1, 2].flatMap(term => wordsOn(trickyPaper(lessons, '', '', { grade_id, term })))).join('')
  expect([...new Set(printed.replace(/\s/g, ''))].filter(character => !font.includes(character))).toEqual([])
})

test('a printed page leaves no shift of its parts behind', () => {
  const bytes = pdf([page(595, 842, '<g transform="translate(9 9)"><text></text></g><g transform="translate(5 5)"><path d="M0 0h9v9Z"/></g>')])
  const [start, end] = [bytes.indexOf('stream\n') + 7, bytes.indexOf('\nendstream')]
  const steps = inflateSync(bytes.subarray(start, end)).toString().split('\n')
  expect(steps.filter(step => step.startsWith('q'))).toHaveLength(steps.filter(step => step === 'Q').length)
})

test('marks stay where they belong when a line is broken', () => {
  const broken = (words: string, places: number) => breakLines([...words], places, part => part).map(line => line.join(''))
  expect(broken('他说：“好吧。”', 3)).toEqual(['他说：', '“好', '吧。”'])
  expect(broken('星星，睡吧。', 5)).toEqual(['星星，睡吧。'])
})
