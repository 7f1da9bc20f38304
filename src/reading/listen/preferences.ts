import { createFontSize } from '@/study/text/fontSize'
import { listeningSpeeds, loopModeLabels, loopModes } from './choices'
import { type ListeningContext, tell } from './context'

const LOOP = 'player_loop'
const SPEED = 'player_speed'

/** Speed and loop mode, as far as the device remembers them. */
export function createPreferences(context: ListeningContext) {
  const { state, device: { storage } } = context

  return {
    font: createFontSize(state, storage),

    restore(): void {
      const speed = String(storage.getRaw(SPEED))
      const loop = storage.getRaw<number>(LOOP)
      state.speed = listeningSpeeds.includes(speed) ? speed : '1.0'
      state.loop = typeof loop === 'number' && loopModeLabels[loop] ? loop : loopModes.off
    },

    nextLoop(): void {
      const next = (state.loop + 1) % loopModeLabels.length
      // A sleep timer has nothing to wait for when the reading ends by itself.
      state.loop = next === loopModes.off && state.timerIndex ? loopModes.lesson : next
      storage.setRaw(LOOP, state.loop)
      tell(context, state.loop ? `已切换至${loopModeLabels[state.loop]}` : '已关闭循环')
    },
  }
}
