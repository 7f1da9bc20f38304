/*
 * Keeps the short-lived sights of the ninja game: floating text, bursts, particles, shaking, a lit
 * edge and a damage flash, along with vibration. Flags go straight into the shared game state, and
 * named timers on the game's clock take them back, while particles stay in a private list until
 * their time is up. The effects setting and `lowEffects` are read at each call, so a change counts
 * from the next effect on.
 */
import { comboTier, createComboBursts } from '../../view/combo'
import type { ModelRuntime } from '../../view/gameView'
import type { freshNinjaState } from './ninjaGame'
import type { SliceParticle } from './painter'

interface Place { x: number, y: number }

const TEXT_STAYS = 1000
const MOST_BURSTS = 3
const MOST_PARTICLES = 42
/** Milliseconds between two vibrations. */
const REST = 300

/** What is seen and felt for a moment and changes nothing in the game. A weak device gets less of it. */
export function createNinjaEffects(state: ReturnType<typeof freshNinjaState>, runtime: ModelRuntime, random: () => number) {
  const { clock } = runtime
  const { bursts, burst } = createComboBursts(clock, MOST_BURSTS)
  const isFancy = () => runtime.settings.effects && !state.lowEffects
  let particles: SliceParticle[] = []
  let lastVibration = -Infinity

  function dropParticles(): void {
    particles = []
  }

  return {
    bursts,
    dropParticles,

    /** Those that still fly. */
    particles(): readonly SliceParticle[] {
      const now = clock.now()
      // Reading also prunes: the filtered list replaces the old one, so finished particles don't
      // pile up.
      return particles = particles.filter(({ born, duration }) => now - born < duration)
    },

    float(text: string, isError = false): void {
      // The key grows with every call, so the same text twice in a row can still be told apart.
      Object.assign(state, { float: text, floatError: isError, floatKey: state.floatKey + 1 })
      clock.replace('float', () => { state.float = '' }, TEXT_STAYS)
    },

    burstAt(place: Place, tier: number): void {
      if (runtime.settings.effects) burst(place, tier, state.lowEffects ? Math.min(3, 1 + tier) : undefined)
    },

    /** More of them for every right plaque in a row. */
    throwParticles({ x, y }: Place, combo: number): void {
      if (!runtime.settings.effects) return
      const tier = comboTier(combo)
      // At tier 2 a strong device throws 14 and a weak one 5; the caps are 18 and 6.
      const number = state.lowEffects ? Math.min(6, 3 + tier) : Math.min(18, 8 + 3 * tier)
      for (let index = 0; index < number; index++) {
        const direction = random() * 2 * Math.PI
        const distance = (26 + random() * 42) * (1 + 0.16 * tier)
        // `tx` and `ty` are the way from the start, not a place on the canvas.
        particles.push({
          x, y, tx: Math.cos(direction) * distance, ty: Math.sin(direction) * distance,
          size: (3 + random() * 5) * (1 + 0.1 * tier), born: clock.now(), duration: 420 + 55 * tier,
        })
      }
      // Keeps the newest: after three throws of 18, the first has 6 left.
      particles = particles.slice(-MOST_PARTICLES)
    },

    celebrateCombo(): void {
      const tier = comboTier(state.combo)
      if (tier < 2) return
      if (isFancy()) {
        Object.assign(state, { shaking: true, shakeTier: tier - 1 })
        clock.replace('shake', () => { state.shaking = false }, 170 + 90 * tier)
      }
      // Vibration doesn't depend on the effects setting, only on the tier and on the pause since
      // the last one.
      if (clock.now() - lastVibration >= REST) {
        lastVibration = clock.now()
        runtime.vibrate(tier >= 4 ? 'heavy' : 'medium')
      }
      if (isFancy() && tier >= 3) {
        state.edge = true
        clock.replace('edge', () => { state.edge = false }, 200 + 45 * tier)
      }
    },

    endCelebration(): void {
      bursts.value = []
      Object.assign(state, { shaking: false, edge: false })
    },

    damage(): void {
      if (!runtime.settings.effects) return
      state.damaged = true
      clock.replace('damage', () => { state.damaged = false }, 500)
    },

    clear(): void {
      dropParticles()
      bursts.value = []
      // Without this, a celebration soon after clearing could go without its vibration.
      lastVibration = -Infinity
      Object.assign(state, { damaged: false, shaking: false, edge: false })
    },
  }
}
