const SKIP_ONE = 1.6
/** Once the reader has skipped something, skipping more is likely. */
const SKIP_MORE = 0.5
const STOPPED_EARLY = 0.5
const EXTRA = 0.9
/** Title and poet may be read first, so what stands before the text costs no more than two extras. Else its first characters would be found there. */
const HEADING = 1.8
/** The end of a long syllable often sounds like a soft one of its own. It costs little to leave that out, and something to take it for a character. */
const SOFT = -4
const SOFT_EXTRA = 0.3
const SOFT_READ = 1

export interface Fit {
  /** Decibels against the reading's loud moments. */
  level: number
  /** How well the syllable fits each kind of expected one. */
  kinds: number[]
}

/**
 * How well the text up to each place fits what was heard so far: `read` if its last item was read there, `skipped` if not.
 * Only who looks back needs more than the last row, and hundreds of other texts are laid over each reading.
 */
function fit(syllables: Fit[], text: number[], keepsRows: boolean) {
  const columns = text.length + 1
  const read = new Float32Array(keepsRows ? (syllables.length + 1) * columns : columns).fill(-Infinity)
  const skipped = new Float32Array(read.length).fill(-Infinity)
  read[0] = 0
  for (let item = 1; item < columns; item++) skipped[item] = -SKIP_ONE - SKIP_MORE * (item - 1)

  let last = 0
  for (const { level, kinds } of syllables) {
    const softness = level < SOFT ? SOFT_READ : 0
    const surplus = surplusOf(level)
    let [diagonal, skip] = [-Infinity, -Infinity]
    const next = keepsRows ? last + columns : last
    for (let item = 0; item < columns; item++) {
      const above = Math.max(read[last + item], skipped[last + item])
      const value = Math.max(above - surplus, item ? diagonal + kinds[text[item - 1]] - softness : -HEADING)
      read[next + item] = value
      skipped[next + item] = skip
      skip = Math.max(value - SKIP_ONE, skip - SKIP_MORE)
      diagonal = above
    }
    last = next
  }

  let [end, total] = [text.length, Math.max(read[last + text.length], skipped[last + text.length])]
  for (let item = 0; item < text.length; item++) {
    if (read[last + item] - STOPPED_EARLY > total) [end, total] = [item, read[last + item] - STOPPED_EARLY]
  }
  return { read, skipped, end: last + end, total }
}

const surplusOf = (level: number) => level < SOFT ? SOFT_EXTRA : EXTRA

/** How well a text fits what was heard, laid over it as it fits best. */
export const fitOf = (syllables: Fit[], text: number[]) => fit(syllables, text, false).total

/** For each expected item the number of the syllable in which it was heard, if it was. */
export function align(syllables: Fit[], text: number[]) {
  const columns = text.length + 1
  const { read, skipped, end } = fit(syllables, text, true)
  const found: (number | undefined)[] = Array.from({ length: text.length })
  let at = end
  while (at % columns) {
    const before = at - columns
    const item = at % columns
    if (skipped[at] > read[at]) {
      // Back to where the skipping began.
      do at--
      while (skipped[at] - SKIP_MORE > read[at] - SKIP_ONE)
      continue
    }
    const syllable = Math.floor(before / columns)
    const isExtra = read[at] === Math.fround(Math.max(read[before], skipped[before]) - surplusOf(syllables[syllable].level))
    at = before
    if (isExtra) continue
    found[item - 1] = syllable
    at--
  }
  return found
}
