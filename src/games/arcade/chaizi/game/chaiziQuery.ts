/** What the game was opened with: a level of the map, the tutorial, or a friend's card. Numbers are 0 without a value. */
export interface ChaiziQuery {
  level: number
  levelId: number
  wordId: number
  nextLevel: number
  nextLevelId: number
  nextWordId: number
  tutorial: boolean
  /** A friend couldn't go on. */
  help: boolean
  /** A friend shows off. */
  challenge: boolean
}

const numberIn = (text?: string) => Number(text) || 0

export const parseChaiziQuery = (query: Record<string, string> = {}): ChaiziQuery => ({
  level: Math.max(1, Math.floor(numberIn(query.level))),
  levelId: numberIn(query.level_id),
  wordId: numberIn(query.word_id),
  nextLevel: numberIn(query.next_level),
  nextLevelId: numberIn(query.next_level_id),
  nextWordId: numberIn(query.next_word_id),
  tutorial: query.tutorial === '1',
  help: query.help === '1',
  challenge: query.challenge === '1' || query.showoff === '1',
})
