// @vitest-environment node
import { expect, test } from 'vitest'
import { hanziOnly } from '../../src/study/text/hanzi.ts'
import { asRead } from './readable.ts'
import { texts } from './texts.ts'

const running = texts.filter(({ kind }) => kind !== 'pinyin')
/**
 * Each wording is tried by itself: a text mended twice gives three entries.
 */
const wordings = running.flatMap(text => [text.paragraphs, ...text.earlier].map(paragraphs => ({ text, lines: paragraphs.map(([words]) => words) })))

// Paragraphs count from 1: of four, the second row chooses 2, 3 and 4; of one it chooses none,
// which means the whole.
test.each<[string, (count: number) => number[]]>([
  ['whole', () => []],
  ['from its second paragraph on', count => Array.from({ length: count - 1 }, (_, i) => i + 2)],
  ['in its last paragraph only', count => [count]],
])('a text that was read %s is told in the words that stood there then', (_, choose) => {
  const strange = wordings.filter(({ text, lines }) => {
    const chosen = choose(lines.length)
    const read = (all: string[]) => hanziOnly(all.filter((_, i) => !chosen.length || chosen.includes(i + 1)).join(''))
    const told = asRead(text.id, text.title[0], [...read(lines)].map(Word => ({ Word })), chosen)!
    // Wordings may agree in the chosen paragraphs and differ elsewhere, so only those are
    // compared. Unless the text is plain, text_py needs an entry for each character, marks
    // included.
    return read(told.full_text) !== read(lines) || !text.plain && told.text_py.length !== told.full_text.join('').length
  })
  expect(strange.map(({ text }) => text.name)).toEqual([])
})

test('a text that was half read when it was mended is told as it began', () => {
  const strange = wordings.filter(({ text, lines }) => {
    // Of five lines this takes two; of one it takes none, and an empty half fits whatever is told.
    const half = hanziOnly(lines.slice(0, lines.length / 2).join(''))
    return !hanziOnly(asRead(text.id, text.title[0], [...half].map(Word => ({ Word })))!.full_text.join('')).startsWith(half)
  })
  expect(strange.map(({ text }) => text.name)).toEqual([])
})
