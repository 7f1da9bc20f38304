import type { StrokeTrack } from './chaiziPacket'

interface Point { x: number, y: number }

/** So far beside its line a finger still means a stroke, in CSS pixels. */
const REACH = 22

function distanceToPiece({ x, y }: Point, from: Point, to: Point): number {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  const along = dx || dy ? ((x - from.x) * dx + (y - from.y) * dy) / (dx * dx + dy * dy) : 0
  const part = Math.min(1, Math.max(0, along))
  return Math.hypot(x - from.x - part * dx, y - from.y - part * dy)
}

const distanceToTrack = (point: Point, { points }: StrokeTrack) =>
  Math.min(...points.map((to, index) => distanceToPiece(point, points[Math.max(0, index - 1)]!, to)))

/**
 * The stroke that a tap means, -1 for none. Where strokes meet, one that isn't selected yet goes before a nearer one that is:
 * the pupil is on the way to a character.
 */
export function strokeAt(point: Point, tracks: readonly StrokeTrack[], selected: readonly number[]): number {
  const near = tracks
    .map((track, index) => ({ index, distance: distanceToTrack(point, track) }))
    .filter(({ distance }) => distance <= REACH)
    .sort((one, other) => one.distance - other.distance)
  return (near.find(({ index }) => !selected.includes(index)) ?? near[0])?.index ?? -1
}

/** The second tap of a double tap comes within this time, in milliseconds. */
const DOUBLE_TAP = 300

/** Finds the stroke of each tap. Small fingers tap twice: that means one stroke, once, and tells nothing the second time. */
export function createStrokeFinder() {
  /** The last stroke that was meant, and what was selected before. */
  let last = { stroke: -1, selected: [] as readonly number[], time: -Infinity }

  return (point: Point, tracks: readonly StrokeTrack[], selected: readonly number[], time: number): number | undefined => {
    const isQuick = time - last.time < DOUBLE_TAP
    last.time = time
    // What the first tap has changed would lead the second one to a neighbour.
    if (isQuick && strokeAt(point, tracks, last.selected) === last.stroke) return
    const stroke = strokeAt(point, tracks, selected)
    last = { stroke, selected, time }
    return stroke
  }
}
