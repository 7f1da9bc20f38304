import { readFileSync } from 'node:fs'
import type { Spectrum } from './spectrum.ts'

// A small net that trial/ear.py trained on human voices. For every 40 ms it tells whether a syllable sounds there, and which.
interface Layer { stride: number, spread: number, shape: [width: number, outputs: number, inputs: number], bias: number[], scale: number[], weights: string }

const net = JSON.parse(readFileSync(new URL('ear.json', import.meta.url), 'utf8')) as { initials: string[], finals: string[], edges: number[], layers: Layer[] }
export const { initials, finals } = net

const layers = net.layers.map(({ weights, shape: [width, outputs, inputs], scale, ...layer }) => {
  const bytes = new Int8Array(Buffer.from(weights, 'base64'))
  return { ...layer, width, outputs, inputs, weights: Float32Array.from(bytes, (value, i) => value * scale[Math.floor(i / inputs) % outputs]) }
})

/** Nearly all time is spent here. Four sums at once take half as long as one, and the net has no other widths. */
function product(row: Float32Array, weights: Float32Array, from: number) {
  let [a, b, c, d] = [0, 0, 0, 0]
  for (let i = 0, at = from; i < row.length; i += 4, at += 4) {
    a += row[i] * weights[at]
    b += row[i + 1] * weights[at + 1]
    c += row[i + 2] * weights[at + 2]
    d += row[i + 3] * weights[at + 3]
  }
  return a + b + c + d
}

/** One row for each moment, in and out. */
function apply({ stride, spread, width, outputs, inputs, bias, weights }: typeof layers[number], rows: Float32Array[]) {
  return Array.from({ length: Math.ceil(rows.length / stride) }, (_, moment) => {
    const out = Float32Array.from(bias)
    for (let k = 0; k < width; k++) {
      const row = rows[moment * stride + (k - (width >> 1)) * spread]
      if (!row) continue
      for (let o = 0; o < outputs; o++) out[o] += product(row, weights, (k * outputs + o) * inputs)
    }
    return out
  })
}

const positive = (row: Float32Array) => row.map(value => Math.max(0, value))

/** How loud each band is against the loud moments of the recording, from 0 to 1.5. */
function bandsOf(spectrum: Spectrum) {
  const { edges } = net
  const total = Array.from({ length: spectrum.moments }, (_, moment) => spectrum.band(moment, edges[0], edges.at(-1)!))
  const loud = [...total].sort((a, b) => a - b)[Math.floor(total.length * 0.95)]
  return total.map((_, moment) => Float32Array.from(edges.slice(1), (edge, i) => Math.max(-60, Math.min(0, spectrum.band(moment, edges[i], edge) - loud)) / 20 + 1.5))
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

export function listen(spectrum: Spectrum): Moment[] {
  const [first, second, ...rest] = layers
  const last = rest.pop()!
  let rows = apply(second, apply(first, bandsOf(spectrum)).map(positive)).map(positive)
  for (const layer of rest) rows = apply(layer, rows).map((row, moment) => row.map((value, i) => Math.max(0, value) + rows[moment][i]))
  return apply(last, rows).map(row => ({
    there: row[0],
    initials: behindBest(row.subarray(1, 1 + initials.length)),
    finals: behindBest(row.subarray(1 + initials.length)),
  }))
}
