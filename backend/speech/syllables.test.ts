// @vitest-environment node
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { decodeRecording, SAMPLE_RATE } from './recording.ts'
import { spectrumOf } from './spectrum.ts'
import { hearSyllables, loudestStretch } from './syllables.ts'

const fixture = (name: string) => decodeRecording(readFileSync(new URL(`fixtures/${name}.mp3`, import.meta.url)))
const [hao, lines] = await Promise.all([fixture('hao3'), fixture('two-lines')])

/** Ten seconds beside a fan that rumbles, in which somebody says hǎo so many times, each time 6 dB softer, and taps on the phone. */
function besideAFan(times: number) {
  let [seed, low] = [1, 0]
  return Float32Array.from({ length: 10 * SAMPLE_RATE }, (_, i) => {
    seed = seed * 48271 % 2147483647
    low = 0.998 * low + seed / 2147483647 - 0.5
    const time = Math.floor((i - SAMPLE_RATE) / SAMPLE_RATE)
    const tap = i < 6 * SAMPLE_RATE ? 0 : 5 * Math.exp((6 * SAMPLE_RATE - i) / 64) * (seed / 2147483647 - 0.5)
    return 0.005 * low + tap + (time >= 0 && time < times ? 0.5 ** time * (hao[i % SAMPLE_RATE] ?? 0) : 0)
  })
}

test.each([
  [0, 1, 0],
  [0, 2, 0],
  [1, 1, 1],
  [3, 1, 2],
  [2, 2, 2],
])('beside a fan, of %i syllables those that may be a word of %i are heard', (said, expected, heard) => {
  const stretch = loudestStretch(besideAFan(said))
  expect(hearSyllables(stretch, spectrumOf(stretch), expected).syllables.filter(({ level }) => level > -10)).toHaveLength(heard)
})

test('of a text nobody is heard who is much softer than the reader, unless the text is so long', () => {
  const recording = Float32Array.from([...lines, ...lines.map(value => 0.15 * value)])
  const heard = (expected: number) => hearSyllables(recording, spectrumOf(recording), expected).syllables.length
  expect([15, 30].map(heard)).toEqual([15, 30])
})
