// @vitest-environment node
import { expect, test } from 'vitest'
import { pitchLine, withoutHum } from './voice.ts'

const RATE = 8000

test('a voice that falls by an octave at once is followed, and the hum around it is none', () => {
  const hertz = (second: number) => 400 * 2 ** -Math.min(1, Math.max(0, (second - 0.5) / 0.2))
  let phase = 0
  const sound = Float32Array.from({ length: RATE * 1.2 }, (_, i) => {
    const second = i / RATE
    phase += 2 * Math.PI * hertz(second) / RATE
    const voice = second > 0.4 && second < 0.8 ? [1, 2, 3, 4].reduce((sum, harmonic) => sum + Math.sin(harmonic * phase) / harmonic, 0) : 0
    return 0.1 * voice + 0.03 * Math.sin(2 * Math.PI * 50 * second)
  })
  const line = pitchLine(withoutHum(sound), Array.from({ length: 120 }, (_, i) => i / 100))
  expect([20, 100].map(moment => line[moment])).toEqual([undefined, undefined])
  for (const moment of [45, 55, 60, 65, 75]) expect(Math.abs(line[moment]! - 12 * Math.log2(hertz(moment / 100)))).toBeLessThan(1)
})
