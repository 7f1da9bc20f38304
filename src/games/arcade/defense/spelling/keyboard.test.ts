import { expect, test } from 'vitest'
import { createKeyboard } from './keyboard'

const ALL = 40
const lettersFor = (answer: string) => createKeyboard(answer, ALL, Math.random).map(({ letter }) => letter)

test.each([
  ['xu', 'u'],
  ['ju', 'u'],
  ['quan', 'u'],
  ['yun', 'u'],
  ['gu', 'uv'],
  ['nv', 'uv'],
])('for %s a pupil finds %s: no v where it would be right, too', (answer, found) => {
  expect(lettersFor(answer).filter(letter => 'uv'.includes(letter)).sort().join('')).toBe(found)
})

test('谁 may be read shei: no e tempts whoever is asked for shui', () => {
  expect(lettersFor('shui')).not.toContain('e')
  expect(lettersFor('hui')).toContain('e')
})
