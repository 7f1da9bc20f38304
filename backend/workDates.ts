import type { Params } from './family.ts'

/** No work arrives later: the app gives up after a month, or two if it doubted its clock. */
export const LONGEST_AWAY = 62 * 24 * 60 * 60 * 1000

/**
 * For what earns something without a proof, or because it is new: longer than a weekend without a network.
 * With more, whoever sets a clock back could be paid for two months at once.
 */
export const LONGEST_WAIT = 7 * 24 * 60 * 60 * 1000

/** Milliseconds between two stamps of a device. Its clock may be wrong, so nothing else of them counts. */
function timeBetween(before: unknown, after: unknown, longest: number): number {
  const passed = 1000 * (Number(after) - Number(before)) || 0
  // Nothing waits for so long: the clock was put right in between, and the work is new.
  return passed > LONGEST_AWAY ? 0 : Math.min(longest, Math.max(0, passed))
}

/** When the pupil did what a call tells of, by this server's clock: work may wait for weeks until there is a network. */
export const madeAt = ({ made_at, timestamp }: Params, longestWait = LONGEST_AWAY): number => Date.now() - timeBetween(made_at, timestamp, longestWait)

/**
 * From when on homework counts, which a child had ready `since` then: for a week after the deadline it may be handed in, or done better.
 * A tap in time may come however late. Lists and hand-ins both go by this.
 */
export function countsFrom(params: Params, since: unknown): number {
  const handedIn = madeAt(params)
  const passed = 1000 * (Number(params.timestamp) - Number(since ?? NaN))
  // Such a date can't be true, for the clock was put right in between. The child gets the benefit of the doubt.
  if (passed < 0 || passed > LONGEST_AWAY) return handedIn - LONGEST_WAIT
  return handedIn - timeBetween(since, params.made_at ?? params.timestamp, LONGEST_WAIT)
}
