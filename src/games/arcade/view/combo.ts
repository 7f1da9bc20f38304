import { shallowRef } from 'vue'
import type { GameClock } from '../../shared/clock/gameClock'

/** What the page draws where a right answer was given. */
export interface ComboBurst { id: number, x: number, y: number, tier: number, sparks: number[] }

/** How well a run of right answers is celebrated. */
export function comboTier(combo: number): number {
  return [2, 3, 5, 8, 12].filter(step => combo >= step).length
}

/** At what rate the sound of a right answer is played: it rises by a whole tone with each tier. */
export const comboRate = (combo: number): number => 2 ** (comboTier(combo) / 6)

/** The bursts that haven't burnt down yet. When there are more than `most`, the oldest give way. */
export function createComboBursts(clock: GameClock, most = Infinity) {
  const bursts = shallowRef<ComboBurst[]>([])
  let lastId = 0

  return {
    bursts,
    burst({ x, y }: { x: number, y: number }, tier: number, sparks = Math.min(10, 4 + 2 * tier)): void {
      const id = ++lastId
      bursts.value = [...bursts.value, { id, x, y, tier, sparks: Array.from({ length: sparks }, (_, index) => index) }].slice(-most)
      clock.add(() => { bursts.value = bursts.value.filter(other => other.id !== id) }, 520 + 90 * tier)
    },
  }
}
