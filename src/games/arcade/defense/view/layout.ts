import { FIELD, PATH } from '../battle/rules'

/** Who comes out of the forest is seen before the first shot falls. */
const EDGE = 24
const LOWEST = Math.max(...PATH.map(([, y]) => y))
const HIGHEST = Math.min(...PATH.map(([, y]) => y))
/** What stands on the upper way needs room above it, in points of the drawings. */
const ABOVE = 60
const BELOW = 20

/**
 * Where the points of the field lie on the screen. On a phone the ways lie as far apart as there is room, and the figures are as
 * large as that allows.
 */
export function layoutOf({ width, height }: { width: number, height: number }) {
  const across = width / (EDGE + FIELD.width)
  /** Of the drawings. */
  const scale = Math.min(1.3 * across, height / 160)
  const room = height - (ABOVE + BELOW) * scale
  const down = Math.min(room / (LOWEST - HIGHEST), 1.5 * across)
  const top = ABOVE * scale + (room - down * (LOWEST - HIGHEST)) / 2
  return {
    scale,
    x: (x: number) => (EDGE + x) * across,
    y: (y: number) => top + (y - HIGHEST) * down,
  }
}

export type Layout = ReturnType<typeof layoutOf>

/** For the style of something that stands on a point of the field. */
export const placeOn = ({ x, y }: Layout, place: { x: number, y: number }) => ({ transform: `translate(${x(place.x).toFixed(1)}px, ${y(place.y).toFixed(1)}px)` })
