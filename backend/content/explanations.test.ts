// @vitest-environment node
import { expect, test } from 'vitest'
import { explanations } from './explanations.ts'
import { textNamed } from './texts.ts'

test.each([...explanations])('%s is explained line by line, and with words that stand in it', (name, { lines, notes }) => {
  const { title, author, paragraphs } = textNamed(name)
  const words = [title, author, ...paragraphs].map(line => line?.[0]).join('\n')
  expect(lines.map(([line]) => line)).toEqual(paragraphs.map(([line]) => line))
  expect(lines.filter(([, translation]) => !translation)).toEqual([])
  expect(notes.filter(note => !words.includes(note.split('：')[0]))).toEqual([])
})
