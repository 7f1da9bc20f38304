import { expect, test } from 'vitest'
import { parseNewWordQuery } from './newWordQuery'
import { arrangeWords } from './wordLevels'

const word = (id: number, value: string) => ({ id, value, py: '' })
const lesson = {
  new_words: {
    level_one: [word(1, '光'), word(2, '思')],
    level_two: [word(3, '床'), word(123, '霜')],
    level_three: [word(5, '明月'), word(6, '思')],
  },
}
const group = { list: [word(5, '明月'), word(1, '光'), word(6, '故乡')] }

test.each([
  ['a word of the level by its id', lesson, { level: '2', word_id: '123' }, 2, '霜'],
  ['the first word when none has that id', lesson, { level: '2', word_id: '9' }, 2, '床'],
  ['the last table that holds the value', lesson, { word_value: '思' }, 3, '思'],
  ['a word by the id that a shared card names', lesson, { level: '3', word_id: '6' }, 3, '思'],
  ['the first table with words in place of an empty one', { new_words: { level_two: [word(3, '床')] } }, { level: '1' }, 2, '床'],
  ['the first level of a group, whatever was asked for', group, { word_group_id: '1', level: '3' }, 1, '明月'],
  ['the characters of a summer task first', group, { from: 'summer_plan_default', word_group_id: '1' }, 1, '光'],
  ['the words of a summer task without characters', { list: [word(5, '明月')] }, { from: 'summer_plan_homework', word_group_id: '1' }, 3, '明月'],
])('opens %s', (_, answer, query, level, value) => {
  const words = arrangeWords(answer, parseNewWordQuery(query as Record<string, string>))
  expect(words.level).toBe(level)
  expect(words.groups[level - 1]![words.index]!.value).toBe(value)
})

test('an answer without words has no level', () => {
  expect(arrangeWords({}, parseNewWordQuery({ level: '1' }))).toMatchObject({ level: 0, index: 0 })
})
