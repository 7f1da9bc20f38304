import { shallowReactive, watch } from 'vue'
import { GameClock } from '../../../shared/clock/gameClock'
import type { GameRuntime } from '../../runtime/gameRuntime'

export const polyphoneComboTitles = ['读音小能手', '多音小卫士', '分拣小达人', '读音小英雄', '多音小专家', '分拣小先锋', '读音小博士', '多音小高手', '分拣小宗师', '多音小传奇']

const COLOURS = ['#ff9800', '#f44336', '#9c27b0', '#ffd700', '#4caf50', '#2196f3']
const PARTICLES = 20
/** Pixels. */
const REACH = 150
/** So many right words in a row are worth a word, and so many a cheer. */
const [NOTED, CHEERED] = [3, 5]

const nothing = () => ({
  /** The combo that floats up; 0 for none. */
  float: 0,
  cheer: null as { text: string, level: number } | null,
  particles: [] as { colour: string, x: number, y: number }[],
  shaking: false,
})

/** Celebrates words that were sorted rightly in a row. */
export function createComboEffects(runtime: Pick<GameRuntime, 'settings' | 'vibrate'>, random: () => number = Math.random) {
  // Effects run on while the game is paused.
  const clock = new GameClock()
  const state = shallowReactive({ ...nothing(), /** Another one for each celebration, which begins anew. */ key: 0 })
  const flight = () => Math.round((random() * 2 - 1) * REACH)

  function clear(): void {
    clock.clearAll()
    Object.assign(state, nothing())
  }

  function cheer(combo: number): void {
    const level = Math.min(50, combo - combo % CHEERED)
    state.cheer = { text: `x${combo} ${polyphoneComboTitles[level / CHEERED - 1]}！`, level }
    state.particles = Array.from({ length: PARTICLES }, () => ({ colour: COLOURS[Math.floor(random() * COLOURS.length)]!, x: flight(), y: flight() }))
    runtime.vibrate('medium')
    clock.add(() => { state.shaking = true }, 0)
    clock.add(() => { state.shaking = false }, 500)
    clock.add(() => { state.particles = [] }, 850)
    clock.add(() => { state.cheer = null }, 2000)
  }

  const stop = watch(() => runtime.settings.effects, isOn => isOn || clear(), { flush: 'sync' })

  return {
    state,
    clear,

    celebrate(combo: number): void {
      if (!runtime.settings.effects || combo < NOTED) return
      clear()
      state.key++
      state.float = combo
      clock.add(() => { state.float = 0 }, 1000)
      if (combo >= CHEERED) cheer(combo)
    },

    dispose(): void {
      stop()
      clear()
      clock.dispose()
    },
  }
}

export type ComboEffects = ReturnType<typeof createComboEffects>
