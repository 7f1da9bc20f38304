const SKIP_ONE = 1.6
/** Once the reader has skipped something, skipping more is likely. */
const SKIP_MORE = 0.5
const STOPPED_EARLY = 0.5
const EXTRA = 0.9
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

/** Lays what was heard over what was to be read, so that they fit best. `text` names the kinds of expected syllables in order. */
export function align(syllables: Fit[], text: number[]) {
  const columns = text.length + 1
  const read = new Float32Array((syllables.length + 1) * columns).fill(-Infinity)
  const skipped = new Float32Array(read.length).fill(-Infinity)
  const extra = syllables.map(({ level }) => level < SOFT ? SOFT_EXTRA : EXTRA)
  read[0] = 0
  for (let item = 1; item < columns; item++) skipped[item] = -SKIP_ONE - SKIP_MORE * (item - 1)

  for (let heard = 0, at = columns; heard < syllables.length; heard++) {
    const { level, kinds } = syllables[heard]
    const softness = level < SOFT ? SOFT_READ : 0
    const surplus = extra[heard]
    let [diagonal, skip] = [-Infinity, -Infinity]
    for (let item = 0; item < columns; item++, at++) {
      const above = Math.max(read[at - columns], skipped[at - columns])
      const value = item ? Math.max(above - surplus, diagonal + kinds[text[item - 1]] - softness) : above - surplus
      read[at] = value
      skipped[at] = skip
      skip = Math.max(value - SKIP_ONE, skip - SKIP_MORE)
      diagonal = above
    }
  }

  const last = read.length - columns
  let [end, total] = [text.length, Math.max(read[read.length - 1], skipped[read.length - 1])]
  for (let item = 0; item < text.length; item++) {
    if (read[last + item] - STOPPED_EARLY > total) [end, total] = [item, read[last + item] - STOPPED_EARLY]
  }

  return {
    total,
    /** For each expected item the number of the syllable in which it was heard, if it was. */
    trace() {
      const found: (number | undefined)[] = Array.from({ length: text.length })
      let at = last + end
      while (at > 0) {
        const before = at - columns
        const item = at % columns
        if (skipped[at] > read[at]) {
          // Back to where the skipping began.
          do at--
          while (skipped[at] - SKIP_MORE > read[at] - SKIP_ONE)
          continue
        }
        const isExtra = read[at] === Math.fround(Math.max(read[before], skipped[before]) - extra[Math.floor(before / columns)])
        at = before
        if (isExtra) continue
        found[item - 1] = Math.floor(before / columns)
        at--
      }
      return found
    },
  }
}
