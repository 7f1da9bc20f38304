/*
 * Checks which false letters the keyboard leaves out, first through createKeyboard itself, then
 * through a question that createSpelling asks of normalized words, so that other readings take
 * their whole way to the keys.
 */
import { expect, test } from 'vitest'
import { normalizeGameWords } from '../../words/gameWords'
import { createKeyboard } from './keyboard'
import { createSpelling } from './spelling'

/**
 * More than the alphabet has, so every false letter gets a key, and one that is missing was left
 * out on purpose.
 */
const ALL = 40
const lettersFor = (answer: string) => createKeyboard(answer, [], ALL, Math.random).map(({ letter }) => letter)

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

test.each([
  ['谁', 'shuí', ['shéi'], 'e'],
  ['车', 'chē', ['jū'], 'juv'],
  ['弹', 'tán', ['dàn'], 'd'],
  // Older servers don't tell.
  ['弹', 'tán', undefined, ''],
])('%s is asked for as %s: whoever thinks of %s misses %s', (value, py, other_py, missed) => {
  const { keys } = createSpelling(normalizeGameWords([{ value, py, other_py }]), ALL).ask()
  const letters = keys.map(({ letter }) => letter)
  expect(Array.from('abcdefghijklmnopqrstuvwxyz').filter(letter => !letters.includes(letter)).join('')).toBe(missed)
})
