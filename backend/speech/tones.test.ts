// @vitest-environment node
import { expect, test } from 'vitest'
import { syllable } from './reference.ts'
import { heardTone, toneMelodies } from './tones.ts'

test.each([
  ['想想', 'xiang3', 'xiang5', true],
  ['你好', 'ni3', 'hao3', true],
  ['想着', 'xiang3', 'zhe5', false],
])('%s may begin with a rising tone or not', (word, first, second, mayRise) => {
  const [expected, next] = [syllable(word[0]!, first), syllable(word[1]!, second)]
  expect(heardTone({ ...toneMelodies[2]!, bend: 0 }, expected, next).off === 0).toBe(mayRise)
})
