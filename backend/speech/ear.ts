import { readFileSync } from 'node:fs'
import { type Spectrum, STEP } from './spectrum.ts'

// A small net that trial/ear.py trained on human voices. For every 40 ms it tells whether a syllable sounds there, and which.
interface Layer { stride: number, spread: number, shape: [width: number, outputs: number, inputs: number], bias: number[], scale: number[], weights: string }

const net = JSON.parse(readFileSync(new URL('ear.json', import.meta.url), 'utf8')) as { initials: string[], finals: string[], edges: number[], layers: Layer[] }
export const { initials, finals } = net

const layers = net.layers.map(({ weights, shape: [width, outputs, inputs], scale, ...layer }) => {
  const bytes = new Int8Array(Buffer.from(weights, 'base64'))
  // Those of an input stand side by side, one for each output.
  const values = new Float64Array(bytes.length)
  bytes.forEach((value, i) => {
    const [row, output] = [Math.floor(i / inputs / outputs) * inputs + i % inputs, Math.floor(i / inputs) % outputs]
    values[row * outputs + output] = value * scale[output]
  })
  return { ...layer, width, outputs, inputs, weights: values }
})

// A class reads at the same time, and nearly all of it waits for what follows: hence the plain loops, and one array for all moments.

/** Adds a row of weights so many times. Four steps at once take half as long as one. */
function add(out: Float64Array, to: number, times: number, weights: Float64Array, from: number, length: number) {
  let i = 0
  for (; i < length - 3; i += 4) {
    out[to + i] += times * weights[from + i]
    out[to + i + 1] += times * weights[from + i + 1]
    out[to + i + 2] += times * weights[from + i + 2]
    out[to + i + 3] += times * weights[from + i + 3]
  }
  for (; i < length; i++) out[to + i] += times * weights[from + i]
}

function apply({ stride, spread, width, outputs, inputs, bias, weights }: typeof layers[number], heard: Float64Array) {
  const moments = heard.length / inputs
  const out = new Float64Array(Math.ceil(moments / stride) * outputs)
  for (let moment = 0, to = 0; moment < moments; moment += stride, to += outputs) {
    out.set(bias, to)
    for (let k = 0; k < width; k++) {
      const near = moment + (k - (width >> 1)) * spread
      if (near < 0 || near >= moments) continue
      for (let i = 0; i < inputs; i++) {
        const value = heard[near * inputs + i]
        // Half of them are nothing.
        if (value) add(out, to, value, weights, (k * inputs + i) * outputs, outputs)
      }
    }
  }
  return out
}

/** What falls below nothing is nothing. Deeper layers only add to what came before. */
function positive(out: Float64Array, before?: Float64Array) {
  for (let i = 0; i < out.length; i++) out[i] = Math.max(0, out[i]) + (before ? before[i] : 0)
  return out
}

/** How loud each band is against the loud moments of the recording, from 0 to 1.5. */
function bandsOf(spectrum: Spectrum, size: number) {
  const edges = net.edges.map(edge => size * edge)
  const total = Float64Array.from({ length: spectrum.moments }, (_, moment) => spectrum.band(moment, edges[0], edges.at(-1)!))
  const loud = total.sort()[Math.floor(total.length * 0.95)]
  const bands = edges.length - 1
  const out = new Float64Array(spectrum.moments * bands)
  for (let i = 0; i < out.length; i++) {
    const [moment, band] = [Math.floor(i / bands), i % bands]
    out[i] = Math.max(-60, Math.min(0, spectrum.band(moment, edges[band], edges[band + 1]) - loud)) / 20 + 1.5
  }
  return out
}

/** What sounds at one moment, as logarithms. */
export interface Moment {
  /** How much likelier it is that a syllable sounds here than that none does. */
  there: number
  /** How far each initial and each final is behind the likeliest one. */
  initials: Float64Array
  finals: Float64Array
}

function behindBest(row: Float64Array) {
  const best = Math.max(...row)
  return row.map(value => best - value)
}

/** Seconds from one answer to the next. */
export const MOMENT = STEP * layers.reduce((steps, { stride }) => steps * stride, 1)

/** What sounds in a recording, moment by moment. It's heard as if the reader's head were of that `size`, against what it is. */
export function listen(spectrum: Spectrum, size = 1): Moment[] {
  const last = layers.at(-1)!
  let heard: Float64Array = bandsOf(spectrum, size)
  for (const layer of layers.slice(0, -1)) heard = positive(apply(layer, heard), layer.stride > 1 ? undefined : heard)
  const out = apply(last, heard)
  return Array.from({ length: out.length / last.outputs }, (_, moment) => {
    const row = out.subarray(moment * last.outputs, (moment + 1) * last.outputs)
    return { there: row[0], initials: behindBest(row.subarray(1, 1 + initials.length)), finals: behindBest(row.subarray(1 + initials.length)) }
  })
}
