/** Yesterday as "2025-3-6". */
export function yesterdayText(now = new Date()): string {
  // Day 0 is the last of the month before: 1 March 2024 gives 29 February.
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1)
  return [day.getFullYear(), day.getMonth() + 1, day.getDate()].join('-')
}
