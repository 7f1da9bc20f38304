// @vitest-environment node
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { compare } from './comparison.ts'
import { listen } from './ear.ts'
import { ownText } from './limits.ts'
import { decodeRecording } from './recording.ts'
import { readReference } from './reference.ts'
import { spectrumOf } from './spectrum.ts'
import { hearSyllables } from './syllables.ts'

test('the ear knows the text that was read, and no other one', async () => {
  const samples = await decodeRecording(readFileSync(new URL('fixtures/girl.mp3', import.meta.url)))
  const spectrum = spectrumOf(samples)
  const moments = listen(spectrum)
  const compareWith = (text: string) => {
    const expected = readReference(text).flat()
    return compare(expected, hearSyllables(samples, spectrum, expected.length).syllables, moments)
  }
  expect(compareWith('锄禾日当午，汗滴禾下土。谁知盘中餐，粒粒皆辛苦。').certainty).toBeGreaterThan(ownText(20))
  expect(compareWith('床前明月光，疑是地上霜。举头望明月，低头思故乡。').certainty).toBeLessThan(ownText(20))
  expect(compareWith('锄禾日当午，汗滴禾下土。举头望明月，低头思故乡。').found.slice(10)).toEqual(Array(10).fill(undefined))
})
