// @vitest-environment node
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { listen } from './ear.ts'
import { FOLLOWED } from './limits.ts'
import { behindInText } from './recognition.ts'
import { decodeRecording } from './recording.ts'
import { readReference } from './reference.ts'
import { spectrumOf } from './spectrum.ts'

test('the ear knows the text that was read, no other one, and nothing of foreign words', async () => {
  const moments = listen(spectrumOf(await decodeRecording(readFileSync(new URL('fixtures/girl.mp3', import.meta.url)))))
  const isFollowed = (text: string) => behindInText(moments, readReference(text).flat()) < FOLLOWED
  expect(isFollowed('锄禾日当午，汗滴禾下土。谁知盘中餐，粒粒皆辛苦。')).toBe(true)
  expect(isFollowed('锄禾日当午，汗滴禾下土。举头望明月，低头思故乡。')).toBe(false)
  expect(isFollowed('the quick brown fox jumps over the lazy dog')).toBe(false)
})
