/** "1" once somebody on this device has finished the tutorial. */
export const TUTORIAL_DONE = 'chaizi_tutorial_done'

/** The level that was played last. */
export const LAST_LEVEL = 'chaizi_last_level_progress'

export interface LastLevel { level: number, userId: string }

/** A level as the one before it has to know it. */
export interface ChaiziLevelRef { level: number, levelId: number, wordId: number }

let kept = { userId: '', levels: [] as readonly ChaiziLevelRef[] }

/** The levels of the map that was seen last: from them a game knows what comes next. */
export const chaiziLevelCache = {
  get: (userId: string) => kept.userId === userId ? kept.levels : [],
  set(userId: string, levels: readonly ChaiziLevelRef[]): void {
    kept = { userId, levels }
  },
  clear(userId: string): void {
    if (kept.userId === userId) kept = { userId: '', levels: [] }
  },
}
