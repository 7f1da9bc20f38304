// @vitest-environment node
import { expect, test } from 'vitest'
import { stages } from './books.ts'
import { explanations } from './explanations.ts'
import { poemsOfBook } from './poems.ts'
import { textNamed } from './texts.ts'

test.each([...explanations])('%s is explained line by line, and with words that stand in it', (name, { lines, notes }) => {
  const { title, author, paragraphs } = textNamed(name)
  // Joined with line breaks, so that a note can't match words that run from the end of one line
  // into the next.
  const words = [title, author, ...paragraphs].map(line => line?.[0]).join('\n')
  expect(lines.map(([line]) => line)).toEqual(paragraphs.map(([line]) => line))
  expect(lines.filter(([, translation]) => !translation)).toEqual([])
  // The part before the full-width colon is the word explained: "疑：好像。" gives 疑, which must stand
  // in the title, the author's name or a line.
  expect(notes.filter(note => !words.includes(note.split('：')[0]))).toEqual([])
})

test('every poem that a textbook wants to be known by heart is explained', () => {
  const poems = stages.flatMap(stage => stage.books).flatMap(({ book_id }) => poemsOfBook(book_id))
  expect(poems.map(({ name }) => name).filter(name => !explanations.has(name))).toEqual([])
})
