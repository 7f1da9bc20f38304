/**
 * Where a page's regions lie is sent scrambled. The content sources and this app share the scheme's two numbers;
 * the factor has to be the smaller one, or not every coordinate could be sent.
 */
export const regionScheme = { divisor: 211, factor: 89 }

/** A received coordinate in pixels of the page's picture. */
export function unscrambleRegionCoordinate(value: number, key: number): number {
  const mixed = value ^ key
  const quotient = Math.trunc(mixed / regionScheme.divisor)
  return (quotient * regionScheme.factor + mixed % regionScheme.divisor) ^ key
}
