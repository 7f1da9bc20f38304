import { levels } from '../levels'

/** The leaderboards, the hardest first. */
export const boards = [3, 2, 1].map(level => ({ level, name: `${levels[level]!.name}榜` }))
