import type { MistakeGroup } from './answers'

/** Adds a page to the groups that are there. An entry that comes again takes the place of its earlier self. */
export function mergeMistakePages(existing: readonly MistakeGroup[], incoming: readonly MistakeGroup[]): MistakeGroup[] {
  const groups = new Map(existing.map(group => [group.date, { group, words: new Map(group.words.map(word => [String(word.id), word])) }]))
  for (const { date, words } of incoming) {
    const known = groups.get(date) ?? { group: { date, words: [] }, words: new Map() }
    groups.set(date, known)
    for (const word of words) known.words.set(String(word.id), word)
  }
  return [...groups.values()].map(({ group, words }) => ({ ...group, words: [...words.values()] }))
}
