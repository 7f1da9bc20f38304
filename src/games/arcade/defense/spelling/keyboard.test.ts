import { expect, test } from 'vitest'
import { createKeyboard } from './keyboard'

const ALL = 40

test.each([
  ['xu', 'u'],
  ['ju', 'u'],
  ['quan', 'u'],
  ['yun', 'u'],
  ['gu', 'uv'],
  ['nv', 'uv'],
])('for %s a pupil finds %s: no v where it would be right, too', (answer, found) => {
  const letters = createKeyboard(answer, ALL, Math.random).map(({ letter }) => letter)
  expect(['u', 'v'].filter(letter => letters.includes(letter)).join('')).toBe(found)
})
