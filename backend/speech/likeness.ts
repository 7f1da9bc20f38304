// How well a heard syllable fits an expected one: the logarithm of how much more likely it is there than anywhere else.

/** How closely heard and expected values go together, for each quality of `sounds.ts`: real voices and synthetic ones agree on these. */
const CLOSENESS = [0.55, 0.4, 0.6, 0.55, 0.3, 0.45, 0.25, 0.3, 0.45, 0.35]
const [WORST, BEST] = [-3, 5]
const FAR = 2.5

type Norm = [mean: number, spread: number]

export function normsOf(rows: number[][]): Norm[] {
  return CLOSENESS.map((_, quality) => {
    const known = rows.map(row => row[quality]).filter(value => !Number.isNaN(value))
    const mean = known.reduce((sum, value) => sum + value, 0) / (known.length || 1)
    return [mean, Math.sqrt(known.reduce((sum, value) => sum + (value - mean) ** 2, 0) / (known.length || 1)) + 1e-6]
  })
}

/** Each value against its average. What comes out is the same for every voice and every microphone. */
export const normalise = (row: number[], norms: Norm[]) =>
  row.map((value, quality) => Math.max(-FAR, Math.min(FAR, (value - norms[quality][0]) / norms[quality][1])))

/** Both sides normalised. A value that is unknown on one side says nothing. */
export function likeness(heard: number[], expected: number[]) {
  let total = 0
  for (let quality = 0; quality < CLOSENESS.length; quality++) {
    const closeness = CLOSENESS[quality]
    const left = 1 - closeness ** 2
    const ratio = heard[quality] ** 2 / 2 - (heard[quality] - closeness * expected[quality]) ** 2 / (2 * left) - Math.log(left) / 2
    if (!Number.isNaN(ratio)) total += ratio
  }
  return Math.max(WORST, Math.min(BEST, total))
}
