// @vitest-environment node
import { expect, test } from 'vitest'
import { cells, isHanzi, type Line, texts } from '../content/texts.ts'
import { twisters } from '../content/twisters.ts'
import { readReference } from './reference.ts'

const read = (refText: string) => readReference(refText).flat()
const spoken = (lines: Line[]) => lines.flatMap(cells).filter(({ text }) => isHanzi(text))

/** Verses are read as a whole, of prose the chosen paragraphs. */
const recordings = [
  ...twisters.map(({ lines }) => lines),
  ...texts.flatMap(({ kind, paragraphs }) => kind === 'prose' ? [...paragraphs.map(line => [line]), paragraphs.filter((_, i) => i % 2)] : [paragraphs]),
].map(spoken).filter(cells => cells.length)

test('every lesson is judged by the pinyin that its readers see', () => {
  const differing = recordings.flatMap((cells) => {
    const expected = read(cells.map(({ text }) => text).join(''))
    return cells.filter(({ py }, i) => expected[i]!.marked !== py).map(({ text, py }) => `${text} ${py} in ${cells.map(cell => cell.text).join('')}`)
  })
  expect(differing).toEqual([])
})

test('a text without pinyin may be read in every way that its characters have', () => {
  const [, , back] = read('明天还给你').map(({ marked, others = [] }) => [marked, ...others.map(other => other.marked)])
  expect(back).toEqual(['hái', 'huán'])
})

test('a word by itself is read as in its lesson', () => {
  expect(read('朋友').map(({ marked }) => marked)).toEqual(['péng', 'you'])
})
