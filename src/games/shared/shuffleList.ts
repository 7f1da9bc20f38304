/** A shuffled copy. `random` gives numbers from 0 to below 1. */
export function shuffleList<Item>(items: readonly Item[], random: () => number): Item[] {
  const list = [...items]
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [list[i], list[j]] = [list[j]!, list[i]!]
  }
  return list
}
