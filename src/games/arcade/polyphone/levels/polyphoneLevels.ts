export const readingChapterIds = { 2: 'two', 3: 'three', 4: 'four', 5: 'five' } as const
export const readingChapterNames = { 2: '两种读音', 3: '三种读音', 4: '四种读音', 5: '五种读音' } as const

/** How many readings a character has. */
export type ReadingCount = keyof typeof readingChapterIds
export type ReadingChapterId = typeof readingChapterIds[ReadingCount]

/** The levels whose characters have equally many readings. */
export interface PolyphoneChapter {
  id: ReadingChapterId
  name: string
  /** What is to be done there. */
  note: string
  levels: PolyphoneLevel[]
}

export interface PolyphoneLevel {
  id: number
  /** By which its words are asked for. */
  wordId: number
  /** Its place in the chapter. */
  levelNo: number
  /** This pupil has passed it. */
  done: boolean
  /** Counted from 1 over all chapters. */
  index: number
  char: string
  chapterId: ReadingChapterId
  readingCount: ReadingCount
}

export interface PolyphoneReading { pinyin: string, /** Examples. */ words: string[] }

export interface PolyphoneEntry { id: number | string, char: string, readings: PolyphoneReading[] }

export interface PolyphoneWord { word: string, /** Which of the readings the character has in it. */ readingIndex: number }

/** What is played in one level. */
export interface PolyphoneWordItem {
  entry: PolyphoneEntry
  /** The syllables of each word, one for a character. */
  pinyin: ReadonlyMap<string, readonly string[]>
  /** In the order in which they come along. */
  words: PolyphoneWord[]
}

/** Levels open one after the other, whatever chapter they stand in. */
export function isLevelUnlocked(level: PolyphoneLevel, clearedIds: readonly number[], levels: readonly PolyphoneLevel[]): boolean {
  const before = levels.find(({ index }) => index === level.index - 1)
  return !before || clearedIds.includes(level.id) || clearedIds.includes(before.id)
}

/** What a pupil has passed, and the level that comes next; after the last one that one stays. */
export function polyphoneProgress(levels: readonly PolyphoneLevel[]): { cleared: number[], currentId: number | null } {
  const cleared = levels.filter(({ done }) => done).map(({ id }) => id)
  const current = levels.find(level => !level.done && isLevelUnlocked(level, cleared, levels)) ?? levels.at(-1)
  return { cleared, currentId: current?.id ?? null }
}
