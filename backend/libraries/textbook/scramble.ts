import { regionScheme } from '../../../src/libraries/reader/regionScheme.ts'

/** The way back of what the app does with a coordinate. */
export function scramble(coordinate: number, key: number): number {
  const mixed = coordinate ^ key
  const quotient = Math.trunc(mixed / regionScheme.factor)
  return (quotient * regionScheme.divisor + mixed % regionScheme.factor) ^ key
}
