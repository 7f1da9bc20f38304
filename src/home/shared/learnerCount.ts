/** How many learn or take part, in few characters: 25,300 reads "2w+". */
export function formatLearnerCount(count: unknown): string {
  const number = Number(count) || 0
  return number < 10_000 ? String(number) : `${Math.floor(number / 10_000)}w+`
}
