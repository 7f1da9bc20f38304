import type { PoetrySummary } from '../shared/homeDataService'

type Collection = Partial<NonNullable<PoetrySummary['recommend']>[number]>

/** How much of a collection the pupil has recited, in whole percents; the first poem already counts. */
export function homeRecitePercent({ recite_count, total_count }: Collection = {}): number {
  // In this order 7 of 100 are 7 %: dividing first gives a little more than that, which would round up.
  const percent = Math.ceil(100 * Number(recite_count) / Number(total_count))
  return Number(total_count) > 0 && Number.isFinite(percent) ? Math.min(100, Math.max(0, percent)) : 0
}
