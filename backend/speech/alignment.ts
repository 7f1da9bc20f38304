import type { Expected } from './reference.ts'
import type { Syllable } from './syllables.ts'

// The cheapest way to lay what was heard over what was to be read. Costs are in units of "a clearly different tone".
const SKIP_ONE = 1
/** Once the reader has skipped something, skipping more is likely. */
const SKIP_MORE = 0.3
const STOPPED_EARLY = 0.5
const EXTRA = 0.6
/** The end of a long syllable often sounds like a soft one of its own. */
const SOFT_EXTRA = 0.2
const SOFT = -4
const UNKNOWN = 0.2

const matchCost = ({ tone }: Expected, { tones }: Syllable) =>
  tone && tones ? Math.min(1, (tones[tone - 1] - Math.min(...tones)) / 4) : UNKNOWN

/** For each expected item the syllable in which it was heard, if it was. */
export function align(expected: Expected[], syllables: Syllable[]): (Syllable | undefined)[] {
  const columns = syllables.length + 1
  const size = (expected.length + 1) * columns
  const read = new Float32Array(size).fill(Infinity)
  const skipped = new Float32Array(size).fill(Infinity)
  read[0] = 0

  const best = (at: number) => Math.min(read[at], skipped[at])
  const extra = (heard: number) => syllables[heard].level < SOFT ? SOFT_EXTRA : EXTRA
  for (let item = 0; item <= expected.length; item++) {
    for (let heard = 0; heard < columns; heard++) {
      const at = item * columns + heard
      if (heard) read[at] = best(at - 1) + extra(heard - 1)
      if (!item) continue
      skipped[at] = Math.min(read[at - columns] + SKIP_ONE, skipped[at - columns] + SKIP_MORE)
      if (heard) read[at] = Math.min(read[at], best(at - columns - 1) + matchCost(expected[item - 1], syllables[heard - 1]))
    }
  }

  const found: (Syllable | undefined)[] = expected.map(() => undefined)
  const ends = Array.from({ length: expected.length + 1 }, (_, item) => best(item * columns + syllables.length) + (item < expected.length ? STOPPED_EARLY : 0))
  let [item, heard] = [ends.lastIndexOf(Math.min(...ends)), syllables.length]
  let wasSkipped = skipped[item * columns + heard] < read[item * columns + heard]
  while (item > 0) {
    const at = item * columns + heard
    if (wasSkipped) {
      wasSkipped = skipped[at - columns] + SKIP_MORE < read[at - columns] + SKIP_ONE
      item--
      continue
    }
    const isExtra = Math.abs(read[at] - best(at - 1) - extra(heard - 1)) < 1e-4
    heard--
    if (!isExtra) found[--item] = syllables[heard]
    const before = item * columns + heard
    wasSkipped = skipped[before] < read[before]
  }
  return found
}
