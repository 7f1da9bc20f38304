import { onScopeDispose, reactive } from 'vue'

export interface SourceRect { left: number, top: number, width: number }

const DEPARTURE = 100
const ARRIVAL = 900
const END = 1500

const positionOf = (target?: { left: number, top: number }) => target && { x: target.left, y: target.top }

/** Points that fly from where they were earned into the points box. It shows a gain and changes no balance. */
export function usePointsFlight(measureTarget: () => { left: number, top: number } | undefined) {
  const flight = reactive({ running: false, number: 0, gain: 0, x: 100, y: 200 })
  let timers: ReturnType<typeof setTimeout>[] = []

  function mirelAdd(base: number = 100, add: number = 20, source: SourceRect): void {
    if (flight.running || !measureTarget()) return
    Object.assign(flight, { running: true, number: base, gain: 0, x: source.left + source.width / 2 || 200, y: source.top || 600 })
    timers = [
      // The box has taken the width of the new number by now.
      setTimeout(() => Object.assign(flight, positionOf(measureTarget())), DEPARTURE),
      setTimeout(() => Object.assign(flight, { number: base + add, gain: add }), ARRIVAL),
      setTimeout(() => Object.assign(flight, { running: false, gain: 0 }), END),
    ]
  }
  onScopeDispose(() => timers.forEach(clearTimeout))

  return { flight, mirelAdd }
}
