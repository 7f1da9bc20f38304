/** A single item may be too large for its page. */
const TOO_LARGE = 1e12

/**
 * Divides what is printed over pages, in the way that costs least altogether. `costOf` tells what a page costs that
 * holds the items from `start` up to `end`: Infinity if they don't fit.
 */
export function divide<T>(items: T[], costOf: (start: number, end: number) => number): T[][] {
  const best = items.map(() => ({ cost: Infinity, end: 0 }))
  const costFrom = (start: number) => best[start]?.cost ?? 0
  for (let start = items.length - 1; start >= 0; start--) {
    for (let end = start + 1; end <= items.length; end++) {
      const cost = Math.min(costOf(start, end), end === start + 1 ? TOO_LARGE : Infinity)
      if (cost === Infinity) break
      if (cost + costFrom(end) < best[start]!.cost) best[start] = { cost: cost + costFrom(end), end }
    }
  }
  const pages: T[][] = []
  for (let start = 0; start < items.length; start = best[start]!.end) pages.push(items.slice(start, best[start]!.end))
  return pages
}

/** Rows of at most so many, all filled alike: none is left alone in the last one. */
export function inFairRows<T>(items: T[], most: number): T[][] {
  const count = Math.ceil(items.length / most)
  const startOf = (row: number) => row * Math.floor(items.length / count) + Math.min(row, items.length % count)
  return Array.from({ length: count }, (_, row) => items.slice(startOf(row), startOf(row + 1)))
}
