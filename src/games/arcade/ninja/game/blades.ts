import type { GameClock } from '../../../shared/clock/gameClock'

interface Point { x: number, y: number }

/** The way of one finger or of the mouse. */
export interface BladeTrail { points: (Point & { time: number })[], lastX: number, lastY: number, ended: boolean, /** It has cut a right plaque. */ hitAt: number }

/** `late`: for how many milliseconds the game has been too busy to hear of it. */
export interface TouchPoint extends Point { late?: number }

export interface NinjaTouches { changedTouches: readonly (TouchPoint & { identifier?: number })[] }

const MOST_POINTS = 64
const SHORTEST_STROKE = 1.5

/** A quick stroke has more points than frames. Those of a slow one lie too close together to cut: it goes by frames. */
export function pointsOf(event: PointerEvent): PointerEvent[] {
  const points = event.getCoalescedEvents?.() ?? []
  const [first = event] = points
  const way = Math.hypot(event.clientX - first.clientX, event.clientY - first.clientY)
  return way > SHORTEST_STROKE * points.length ? points : [event]
}

/** Turns fingers into blades, and tells of every piece of their way that is long enough to cut. */
export function createBlades(clock: GameClock, stroke: (from: Point, to: TouchPoint, blade: BladeTrail) => void) {
  const trails = new Map<number | 'mouse', BladeTrail>()

  function move(blade: BladeTrail, to: TouchPoint): void {
    const time = clock.now()
    const from = { x: blade.lastX, y: blade.lastY }
    // Its points fade while the finger rests.
    if (!blade.points.length) blade.points.push({ ...from, time })
    blade.points.push({ x: to.x, y: to.y, time })
    if (blade.points.length > MOST_POINTS) blade.points.shift()
    Object.assign(blade, { lastX: to.x, lastY: to.y })
    if (Math.hypot(to.x - from.x, to.y - from.y) >= SHORTEST_STROKE) stroke(from, to, blade)
  }

  return {
    trails,
    clear: () => trails.clear(),
    touch({ changedTouches }: NinjaTouches, kind: 'start' | 'move' | 'end'): void {
      for (const { identifier = 'mouse', x, y, late } of changedTouches) {
        const blade = trails.get(identifier)
        if (kind === 'start') trails.set(identifier, { points: [{ x, y, time: clock.now() }], lastX: x, lastY: y, ended: false, hitAt: -Infinity })
        else if (blade && kind === 'end') blade.ended = true
        // A mouse goes on moving when its button is up again.
        else if (blade && !blade.ended) move(blade, { x, y, late })
      }
    },
  }
}
