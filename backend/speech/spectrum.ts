import { SAMPLE_RATE } from './recording.ts'

/** Seconds from one moment to the next. */
export const STEP = 0.01
const HOP = SAMPLE_RATE * STEP
const WINDOW = 400
const SIZE = 512
const BINS = SIZE / 2 + 1

/** What is there nearly all the time is the room and not the reader. */
const ROOM_SHARE = 0.08

export const decibels = (power: number) => 10 * Math.log10(power + 1e-10)
const binOf = (hertz: number) => Math.min(BINS, Math.ceil(hertz * SIZE / SAMPLE_RATE))

const hann = Float64Array.from({ length: WINDOW }, (_, i) => 0.5 - 0.5 * Math.cos(2 * Math.PI * i / (WINDOW - 1)))
const scale = SIZE * hann.reduce((sum, weight) => sum + weight ** 2, 0)
const cosines = Float64Array.from({ length: SIZE / 2 }, (_, i) => Math.cos(2 * Math.PI * i / SIZE))
const sines = Float64Array.from({ length: SIZE / 2 }, (_, i) => Math.sin(2 * Math.PI * i / SIZE))
const reversed = Uint16Array.from({ length: SIZE }, (_, i) => parseInt([...i.toString(2).padStart(Math.log2(SIZE), '0')].reverse().join(''), 2))

/** The fast Fourier transform of values that stand in bit-reversed order. */
function transform(real: Float64Array, imaginary: Float64Array) {
  for (let half = 1; half < SIZE; half *= 2) {
    const turn = SIZE / 2 / half
    for (let start = 0; start < SIZE; start += 2 * half) {
      for (let i = 0; i < half; i++) {
        const [a, b, angle] = [start + i, start + i + half, i * turn]
        const re = real[b] * cosines[angle] + imaginary[b] * sines[angle]
        const im = imaginary[b] * cosines[angle] - real[b] * sines[angle]
        real[b] = real[a] - re
        imaginary[b] = imaginary[a] - im
        real[a] += re
        imaginary[a] += im
      }
    }
  }
}

/** Power by moment and frequency. Two moments share one transform, as its real and its imaginary half. */
function powers(samples: Float32Array, moments: number) {
  const power = new Float32Array((moments + 1) * BINS)
  const [real, imaginary] = [new Float64Array(SIZE), new Float64Array(SIZE)]
  for (let moment = 0; moment < moments; moment += 2) {
    real.fill(0)
    imaginary.fill(0)
    for (let i = 0; i < WINDOW; i++) {
      real[reversed[i]] = (samples[moment * HOP + i] ?? 0) * hann[i]
      imaginary[reversed[i]] = (samples[(moment + 1) * HOP + i] ?? 0) * hann[i]
    }
    transform(real, imaginary)
    for (let bin = 0; bin < BINS; bin++) {
      const mirror = (SIZE - bin) % SIZE
      const [even, odd] = [real[bin] + real[mirror], imaginary[bin] - imaginary[mirror]]
      const [evenNext, oddNext] = [imaginary[bin] + imaginary[mirror], real[mirror] - real[bin]]
      power[moment * BINS + bin] = (even ** 2 + odd ** 2) / 4 / scale
      power[(moment + 1) * BINS + bin] = (evenNext ** 2 + oddNext ** 2) / 4 / scale
    }
  }
  return power
}

function removeRoom(power: Float32Array, moments: number) {
  const some = new Float32Array(Math.ceil(moments / 5))
  for (let bin = 0; bin < BINS; bin++) {
    for (let i = 0; i < some.length; i++) some[i] = power[i * 5 * BINS + bin]
    const room = some.sort()[Math.floor(some.length * ROOM_SHARE)] ?? 0
    for (let at = bin; at < moments * BINS; at += BINS) power[at] = Math.max(power[at] - 1.5 * room, 0) + 0.05 * room
  }
}

/** How much of a frequency belongs to a vowel: above 900 Hz there is more hiss than voice, below 100 more rumble. */
const vowelShare = Float64Array.from({ length: binOf(5000) }, (_, bin) => {
  const hertz = bin * SAMPLE_RATE / SIZE
  return (hertz < 100 ? 0.2 : 1) / (1 + (hertz / 900) ** 2) ** 2
})

/** The sound by moment and frequency, without the steady noise of the room. */
export function spectrumOf(samples: Float32Array) {
  const moments = Math.floor(samples.length / HOP)
  const power = powers(samples, moments)
  removeRoom(power, moments)

  return {
    moments,
    /** Decibels between two frequencies. */
    band(moment: number, from: number, to: number) {
      let sum = 0
      for (let at = moment * BINS + binOf(from), end = moment * BINS + binOf(to); at < end; at++) sum += power[at]
      return decibels(sum)
    },
    vowel(moment: number) {
      return vowelShare.reduce((sum, share, bin) => sum + share * power[moment * BINS + bin], 0)
    },
  }
}

export type Spectrum = ReturnType<typeof spectrumOf>
