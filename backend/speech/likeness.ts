// How well a heard syllable fits an expected one: the logarithm of how much more likely it is there than anywhere else.

/**
 * How closely heard and expected values go together, in the order of `sounds.ts`. They come from synthetic voices and from two
 * women, who agreed; none suffices alone. Others were tried and said little about real voices: the length of a syllable, the
 * murmur of n and ng, the pitch of the hiss.
 */
const CLOSENESS = [0.55, 0.4, 0.6, 0.55, 0.3, 0.45, 0.25, 0.3, 0.45, 0.35]
const [WORST, BEST] = [-3, 5]
const FAR = 2.5

type Norm = [mean: number, spread: number]

export function normOf(values: number[]): Norm {
  const known = values.filter(value => !Number.isNaN(value))
  const mean = known.reduce((sum, value) => sum + value, 0) / (known.length || 1)
  return [mean, Math.sqrt(known.reduce((sum, value) => sum + (value - mean) ** 2, 0) / (known.length || 1)) + 1e-6]
}

export const normsOf = (rows: number[][]) => CLOSENESS.map((_, quality) => normOf(rows.map(row => row[quality])))

/** Each value against its average, so that the same comes out for every voice and every microphone. */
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
