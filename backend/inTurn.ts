/** One of each list before a second one. */
export function inTurn<T>(lists: T[][]): T[] {
  const rounds = Math.max(0, ...lists.map(list => list.length))
  return Array.from({ length: rounds }, (_, round) => lists.flatMap(list => list.slice(round, round + 1))).flat()
}
