import type { StrokeTrack } from '../view/chaiziPacket'

export interface Box { left: number, top: number, width: number, height: number }

/** What the pupil is to tap, and where the hand points. */
interface SpotlightTarget { box: Box, hand: { x: number, y: number } }

const within = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high))

/** A stroke lies on a canvas that stands at `grid` on the page. */
export function strokeTarget({ points }: StrokeTrack, grid: Box, canvas: { width: number, height: number }): SpotlightTarget {
  const line = points.map(({ x, y }) => ({ x: grid.left + x * grid.width / canvas.width, y: grid.top + y * grid.height / canvas.height }))
  const extent = (along: number[]) => ({ low: Math.min(...along), high: Math.max(...along) })
  const [across, down] = [extent(line.map(({ x }) => x)), extent(line.map(({ y }) => y))]
  const width = Math.max(64, across.high - across.low + 36)
  const height = Math.max(54, down.high - down.low + 36)
  return {
    box: { left: (across.low + across.high - width) / 2, top: (down.low + down.high - height) / 2, width, height },
    hand: line[Math.floor(line.length / 2)]!,
  }
}

export const buttonTarget = (box: Box): SpotlightTarget =>
  ({ box, hand: { x: box.left + box.width / 2, y: box.top + Math.min(14, box.height / 2) } })

/** Places everything on a page of that size, below its bar, which ends at `top`. */
export function placeSpotlight({ box, hand }: SpotlightTarget, page: { width: number, height: number }, top: number) {
  const spot = {
    left: within(box.left, 8, page.width - box.width - 8),
    top: within(box.top, top, page.height - box.height - 8),
    width: box.width,
    height: box.height,
  }
  const width = Math.min(280, page.width - 32)
  const isAbove = spot.top - 72 > top
  return {
    spot,
    hand: { left: within(hand.x - 30, 4, page.width - 60), top: within(hand.y + 2, top, page.height - 78) },
    tip: { left: (page.width - width) / 2, top: isAbove ? spot.top - 68 : Math.min(page.height - 72, spot.top + spot.height + 16), width },
  }
}
