import { readFileSync } from 'node:fs'
import { product } from './product.ts'
import { type Spectrum, STEP } from './spectrum.ts'

// A small net that trial/ear.py trained on human voices. For every 40 ms it tells whether a syllable sounds there, and which.
interface Layer { stride: number, spread: number, shape: [width: number, outputs: number, inputs: number], bias: number[], scale: number[], weights: string }

const net = JSON.parse(readFileSync(new URL('ear.json', import.meta.url), 'utf8')) as { initials: string[], finals: string[], edges: number[], layers: Layer[] }
export const { initials, finals } = net

const layers = net.layers.map(({ weights, shape: [width, outputs, inputs], scale, bias, ...layer }) => {
  const bytes = new Int8Array(Buffer.from(weights, 'base64'))
  const values = Float32Array.from(bytes, (value, i) => value * scale[Math.floor(i / inputs) % outputs])
  return { ...layer, width, outputs, inputs, bias: Float32Array.from(bias), weights: values }
})

// A class reads at the same time, and nearly all of it waits for what follows: hence the plain loops, and one array for all moments.

function apply({ stride, spread, width, outputs, inputs, bias, weights }: typeof layers[number], heard: Float32Array) {
  const moments = heard.length / inputs
  const out = new Float32Array(Math.ceil(moments / stride) * outputs)
  for (let moment = 0, to = 0; moment < moments; moment += stride, to += outputs) {
    out.set(bias, to)
    for (let k = 0; k < width; k++) {
      const near = moment + (k - (width >> 1)) * spread
      if (near < 0 || near >= moments) continue
      for (let o = 0; o < outputs; o++) out[to + o] += product(heard, near * inputs, weights, (k * outputs + o) * inputs, inputs)
    }
  }
  return out
}

/** What falls below nothing is nothing. Deeper layers only add to what came before. */
function positive(out: Float32Array, before?: Float32Array) {
  for (let i = 0; i < out.length; i++) out[i] = Math.max(0, out[i]) + (before ? before[i] : 0)
  return out
}

/** How loud each band is against the loud moments of the recording, from 0 to 1.5. */
function bandsOf(spectrum: Spectrum, from: number, to: number) {
  const { edges } = net
  const total = Float64Array.from({ length: spectrum.moments }, (_, moment) => spectrum.band(moment, edges[0], edges.at(-1)!))
  const loud = total.sort()[Math.floor(total.length * 0.95)]
  const bands = edges.length - 1
  const out = new Float32Array((to - from) * bands)
  for (let i = 0; i < out.length; i++) {
    const [moment, band] = [from + Math.floor(i / bands), i % bands]
    out[i] = Math.max(-60, Math.min(0, spectrum.band(moment, edges[band], edges[band + 1]) - loud)) / 20 + 1.5
  }
  return out
}

/** What sounds at one moment, as logarithms. */
export interface Moment {
  /** How much likelier it is that a syllable sounds here than that none does. */
  there: number
  /** How far each initial and each final is behind the likeliest one. */
  initials: Float32Array
  finals: Float32Array
}

function behindBest(row: Float32Array) {
  const best = Math.max(...row)
  return row.map(value => best - value)
}

/** Seconds that each answer heeds before and behind its moment. */
const CONTEXT = 0.5

/** From one second to another one: most of a short recording is silence. */
export function listen(spectrum: Spectrum, from = 0, to = Infinity): Moment[] {
  const [start, end] = [Math.max(0, Math.floor((from - CONTEXT) / STEP)), Math.min(spectrum.moments, Math.ceil((to + CONTEXT) / STEP))]
  const last = layers.at(-1)!
  let heard: Float32Array = bandsOf(spectrum, start, end)
  for (const layer of layers.slice(0, -1)) heard = positive(apply(layer, heard), layer.stride > 1 ? undefined : heard)
  const out = apply(last, heard)
  return Array.from({ length: out.length / last.outputs }, (_, moment) => {
    const row = out.subarray(moment * last.outputs, (moment + 1) * last.outputs)
    return { there: row[0], initials: behindBest(row.subarray(1, 1 + initials.length)), finals: behindBest(row.subarray(1 + initials.length)) }
  })
}
