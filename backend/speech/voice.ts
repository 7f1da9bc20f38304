import { SAMPLE_RATE } from './recording.ts'

/** Half the rate is enough to hear a pitch and takes a quarter of the work. */
const RATE = SAMPLE_RATE / 2
const WINDOW = RATE * 0.04
/** From a shouting child to the low tones of a grandfather. */
const [HIGHEST, LOWEST] = [600, 48]
const FIRST_LAG = Math.floor(RATE / HIGHEST)
const LAST_LAG = Math.ceil(RATE / LOWEST)

export const halve = (samples: Float32Array) =>
  new Float32Array(samples.length >> 1).map((_, i) => (samples[2 * i] + samples[2 * i + 1]) / 2)

/** How much two stretches of the sound have in common. Four sums at once take half as long as one, so `length` must be a multiple of four. */
function product(halved: Float32Array, one: number, other: number, length: number) {
  let [a, b, c, d] = [0, 0, 0, 0]
  for (let i = 0; i < length; i += 4) {
    a += halved[one + i] * halved[other + i]
    b += halved[one + i + 1] * halved[other + i + 1]
    c += halved[one + i + 2] * halved[other + i + 2]
    d += halved[one + i + 3] * halved[other + i + 3]
  }
  return a + b + c + d
}

/** How much the sound around a second is like itself, one lag after the other; the first and the last are only there to find tops between them. */
function selfLikeness(halved: Float32Array, second: number, window: number) {
  const start = Math.max(0, Math.round(second * RATE - window / 2))
  if (start + window + LAST_LAG + 2 > halved.length) return
  const values = new Float64Array(LAST_LAG - FIRST_LAG + 3)
  const power = (from: number) => product(halved, from, from, window)
  const here = power(start)
  let there = power(start + FIRST_LAG - 1)
  for (let i = 0; i < values.length; i++) {
    const lag = FIRST_LAG - 1 + i
    values[i] = product(halved, start, start + lag, window) / Math.sqrt(here * there + 1e-12)
    there += halved[start + lag + window] ** 2 - halved[start + lag] ** 2
  }
  return values
}

/** A voice is also like itself after two or three periods, and a deep one rings inside its own; so there may be several pitches, the highest first. */
export interface Voice {
  /** 0 is noise, 1 a clear vowel. */
  clarity: number
  /** In semitones. */
  pitches: number[]
}

const NEARLY_AS_GOOD = 0.9

/** The pitches at which a sound is at least that much like itself, the highest first. */
function pitchesIn(values: Float64Array, least: number) {
  const found: { pitch: number, clarity: number }[] = []
  for (let i = 1; i < values.length - 1; i++) {
    const [before, top, after] = [values[i - 1], values[i], values[i + 1]]
    if (top < least || top < before || top < after) continue
    const between = (before - after) / (2 * (before - 2 * top + after) || 1)
    found.push({ pitch: 12 * Math.log2(RATE / (FIRST_LAG - 1 + i + between)), clarity: top })
  }
  return found
}

export function voiceAt(halved: Float32Array, second: number): Voice {
  const values = selfLikeness(halved, second, WINDOW)
  if (!values) return { clarity: 0, pitches: [] }
  const clarity = Math.max(...values.subarray(1, -1))
  return { clarity, pitches: pitchesIn(values, NEARLY_AS_GOOD * clarity).map(({ pitch }) => pitch) }
}

/** A fast fall is over before the longer window has heard it. */
const SHORT_WINDOW = RATE * 0.025
/** Below that there may as well be no voice. */
const UNVOICED = 0.35
/** What a pitch of two or more periods is worth less, at most. */
const SEVERAL_PERIODS = 0.25
/** Mains hum lies below that, and of voices only the creaking ones. */
const HUM = 12 * Math.log2(62)
/** What it costs to leave the last pitch, for each semitone and at most. */
const [MOVE, JUMP] = [0.12, 1]

interface Way { cost: number, pitch?: number, last?: number, before?: Way }

/** Takes away mains hum and rumble, which are deeper than voices. */
export function withoutHum(halved: Float32Array) {
  const length = RATE * 0.01
  let sum = halved.subarray(0, length / 2).reduce((total, value) => total + value, 0)
  return halved.map((_, i) => {
    sum += (halved[i + length / 2] ?? 0) - (halved[i - length / 2] ?? 0)
    return halved[i] - sum / length
  })
}

/**
 * The likeliest line of the pitch at these seconds, with gaps where there is no voice. In words by themselves voices creak, and fall
 * by an octave at once: no moment can be heard without its neighbours.
 */
export function pitchLine(humless: Float32Array, seconds: number[]): (number | undefined)[] {
  let ways: Way[] = [{ cost: 0 }]
  for (const second of seconds) {
    const values = selfLikeness(humless, second, SHORT_WINDOW)
    const voices = values ? pitchesIn(values, UNVOICED).filter(({ pitch }) => pitch > HUM) : []
    const follow = (fit: number, pitch?: number) => {
      const move = ({ last = pitch }: Way) => pitch === undefined ? 0 : Math.min(JUMP, MOVE * Math.abs(pitch - last!))
      const costs = ways.map(way => way.cost + move(way))
      const cost = Math.min(...costs)
      const before = ways[costs.indexOf(cost)]
      return { cost: cost + 1 - fit, pitch, last: pitch ?? before.last, before }
    }
    ways = [follow(UNVOICED), ...voices.map(({ pitch, clarity }) => follow(clarity * (1 - SEVERAL_PERIODS * 2 ** (-pitch / 12) * LOWEST), pitch))]
  }
  const line: (number | undefined)[] = []
  for (let way = ways.reduce((best, way) => way.cost < best.cost ? way : best); way.before; way = way.before) line.unshift(way.pitch)
  return line
}
