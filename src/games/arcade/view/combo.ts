/** What the page draws where a right answer was given. */
export interface ComboBurst { id: number, x: number, y: number, tier: number, sparks: number[] }

/** How well a run of right answers is celebrated. */
export function comboTier(combo: number): number {
  return [2, 3, 5, 8, 12].filter(step => combo >= step).length
}
