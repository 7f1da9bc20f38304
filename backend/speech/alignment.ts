const SKIP_ONE = 1.6
/** Once the reader has skipped something, skipping more is likely. */
const SKIP_MORE = 0.5
const STOPPED_EARLY = 0.5
const EXTRA = 0.9
/** The end of a long syllable often sounds like a soft one of its own. */
const SOFT_EXTRA = 0.3
const SOFT = -4

export interface Fit {
  /** Decibels against the reading's loud moments. */
  level: number
  /** How well the syllable fits each kind of expected one. */
  kinds: ArrayLike<number>
}

const extraCost = ({ level }: Fit) => level < SOFT ? SOFT_EXTRA : EXTRA

/**
 * Lays what was heard over what was to be read, so that they fit best. `text` names the kinds of expected syllables in order.
 */
export function align(syllables: Fit[], text: ArrayLike<number>) {
  const columns = text.length + 1
  const read = new Float32Array((syllables.length + 1) * columns).fill(-Infinity)
  const skipped = new Float32Array(read.length).fill(-Infinity)
  read[0] = 0

  for (let heard = 0, at = 0; heard <= syllables.length; heard++) {
    for (let item = 0; item < columns; item++, at++) {
      const before = at - columns
      if (heard) {
        read[at] = Math.max(read[before], skipped[before]) - extraCost(syllables[heard - 1])
        if (item) read[at] = Math.max(read[at], Math.max(read[before - 1], skipped[before - 1]) + syllables[heard - 1].kinds[text[item - 1]])
      }
      if (item) skipped[at] = Math.max(read[at - 1] - SKIP_ONE, skipped[at - 1] - SKIP_MORE)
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
        const isExtra = read[at] === Math.fround(Math.max(read[before], skipped[before]) - extraCost(syllables[Math.floor(before / columns)]))
        at = before
        if (isExtra) continue
        found[item - 1] = Math.floor(before / columns)
        at--
      }
      return found
    },
  }
}
