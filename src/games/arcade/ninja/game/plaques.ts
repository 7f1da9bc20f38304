import type { BladeTrail } from './blades'

interface Point { x: number, y: number }
interface Size { width: number, height: number }

/** Where a plaque's centre is and how fast it flies: in CSS pixels, and in pixels for each sixtieth of a second. */
interface Moment extends Point { vx: number, vy: number }

/** A word that flies over the field. */
export interface WordPlaque extends Point {
  text: string
  /** It carries the answer. */
  correct: boolean
  sliced: boolean
  slicedAt: number
  /** This stroke was meant for a right one. */
  sparedBy?: BladeTrail
  width: number
  /** Radians. */
  angle: number
  fontSize: number
  thrownAt: number
  /** Its whole flight. The picture and the game both go straight from one moment to the next, and so agree. */
  path: readonly Moment[]
  /** Milliseconds from one moment to the next. */
  step: number
}

export interface NinjaMetrics {
  scale: number
  /** Half a plaque's height. */
  halfH: number
  /** What stays free at the sides and at the top. */
  wall: number
  /** Plaques stay in the air so many times as long as usual. */
  ease: number
}

const GRAVITY = 0.12
/** So high do plaques fly on a phone. Where there is less room they fall more slowly, and can be read for as long. */
const USUAL_FLIGHT = 480
const FASTEST_FALL = 7
/** Milliseconds between two moments of a usual flight, and what they are in sixtieths of a second. */
const STEP = 50
const STEP_FRAMES = 3
/** So far beyond the plaque that it was meant for may a stroke reach. */
const REACH = 80
/** What the corners of a plaque lack. */
export const CORNER = 13

/** A tablet brings its own scale along, which counts where the field is wide. */
export function ninjaMetrics(width: number, tabletScale = 0, ease = 1): NinjaMetrics {
  const scale = width >= 600 && tabletScale ? tabletScale : 0.8 * Math.min(1, Math.max(0.7, width / 375))
  return { scale, halfH: 34.5 * scale, wall: 14 * scale, ease }
}

const gravityOn = ({ height }: Size, { halfH }: NinjaMetrics) => GRAVITY * Math.min(1, Math.max(halfH, height - 3 * halfH) / USUAL_FLIGHT)

const isWide = (character: string) => character >= '\u2E80' && character <= '\uFFEF'

/** How wide a plaque is, and how large its text, on a field of this width. */
export function fitPlaque(text: string, { scale }: NinjaMetrics, fieldWidth: number): Pick<WordPlaque, 'width' | 'fontSize'> {
  const units = [...text].reduce((sum, character) => sum + (isWide(character) ? 1 : 0.58), 0)
  const textWidth = units * 36 * scale
  const width = Math.min(0.8 * fieldWidth, Math.max(220 * scale, textWidth + 56 * scale))
  return { width, fontSize: 36 * scale * Math.min(1, Math.max(1, width - 56 * scale) / Math.max(1, textWidth)) }
}

const sideMargin = ({ width, angle }: Pick<WordPlaque, 'width' | 'angle'>, { halfH, wall }: NinjaMetrics, field: Size) =>
  Math.min(field.width / 2, wall + width / 2 * Math.cos(angle) + halfH * Math.abs(Math.sin(angle)))

const degrees = (angle: number) => angle * Math.PI / 180

/** The way of a plaque from one moment until it has fallen out of the field. */
function flyOn(from: Moment, plaque: Pick<WordPlaque, 'width' | 'angle'>, field: Size, metrics: NinjaMetrics): Moment[] {
  const path = [from]
  const margin = sideMargin(plaque, metrics, field)
  const top = metrics.halfH + metrics.wall
  const gravity = gravityOn(field, metrics)
  let { x, y, vx, vy } = from
  while (vy <= 0 || y <= field.height + 2 * metrics.halfH) {
    for (let frame = 0; frame < STEP_FRAMES; frame++) {
      vy = Math.min(FASTEST_FALL, vy + gravity)
      x += vx
      y += vy
      if (x < margin || x > field.width - margin) {
        x = Math.min(field.width - margin, Math.max(margin, x))
        vx *= -0.8
      }
      if (y < top) {
        y = top
        if (vy < 0) vy *= -0.5
      }
    }
    path.push({ x, y, vx, vy })
  }
  return path
}

/** Throws a plaque up from below the field, a little faster with every question. */
export function throwPlaque(text: string, correct: boolean, level: number, field: Size, metrics: NinjaMetrics, now: number, random: () => number): WordPlaque {
  const { halfH, wall } = metrics
  const size = fitPlaque(text, metrics, field.width)
  const gravity = gravityOn(field, metrics)
  const angle = degrees(random() * 18 - 9)
  const margin = sideMargin({ ...size, angle }, metrics, field)
  const x = margin + random() * (field.width - 2 * margin)
  const y = field.height + halfH
  const highest = Math.max(48, y - (halfH + wall))
  const aimed = highest * (0.82 + random() * 0.14)
  const speed = Math.sqrt(2 * gravity * aimed) + Math.min(1.2, level * 0.06)
  const isTooFast = speed ** 2 / (2 * gravity) > highest
  const vx = (field.width / 2 - x) * 0.004 + random() * 0.8 - 0.4
  const vy = -(isTooFast ? Math.sqrt(2 * gravity * highest * 0.97) : speed)
  const path = flyOn({ x, y, vx, vy }, { ...size, angle }, field, metrics)
  return { text, correct, x, y, sliced: false, slicedAt: 0, angle, thrownAt: now, path, step: STEP * metrics.ease, ...size }
}

/** The plaque that shows how to cut: it hangs in the middle of the field. */
export function demonstrationPlaque(field: Size, { scale }: NinjaMetrics): WordPlaque {
  const place = { x: field.width / 2, y: field.height / 2 }
  return {
    text: '苹果', correct: true, sliced: false, slicedAt: 0, angle: degrees(-8), thrownAt: 0,
    ...place, path: [{ ...place, vx: 0, vy: 0 }], step: STEP, width: Math.min(220 * scale, 0.8 * field.width), fontSize: 36 * scale,
  }
}

/** Puts a plaque where it is at a time of its flight. */
export function follow(plaque: WordPlaque, time: number): void {
  const { path, thrownAt, step } = plaque
  const steps = Math.min(path.length - 1, Math.max(0, (time - thrownAt) / step))
  const [from, to] = [path[Math.floor(steps)]!, path[Math.ceil(steps)]!]
  plaque.x = from.x + (to.x - from.x) * (steps % 1)
  plaque.y = from.y + (to.y - from.y) * (steps % 1)
}

export const hasLanded = ({ thrownAt, path, step }: WordPlaque, time: number): boolean => time - thrownAt >= (path.length - 1) * step

/** The field has taken another size: a flying plaque takes its own, and goes on from where it is. */
export function refit(plaque: WordPlaque, time: number, field: Size, metrics: NinjaMetrics): void {
  const steps = Math.min(plaque.path.length - 1, Math.floor((time - plaque.thrownAt) / plaque.step))
  Object.assign(plaque, fitPlaque(plaque.text, metrics, field.width))
  plaque.thrownAt += steps * plaque.step
  plaque.path = flyOn(plaque.path[steps]!, plaque, field, metrics)
}

/** Whether a stroke that is meant for one of them easily cuts the other, too. */
export const areTouching = (one: WordPlaque, other: WordPlaque, { halfH, scale }: NinjaMetrics): boolean =>
  Math.abs(one.x - other.x) < (one.width + other.width) / 2 + REACH * scale && Math.abs(one.y - other.y) < 2 * halfH + REACH * scale

/** Where a stroke enters a plaque, whose box lacks its corners; nothing when it passes by. */
export function cutPoint({ x, y, width, angle }: WordPlaque, { halfH, scale }: NinjaMetrics, from: Point, to: Point): Point | null {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const turned = (point: Point) => ({ u: (point.x - x) * cos + (point.y - y) * sin, v: (point.y - y) * cos - (point.x - x) * sin })
  const [start, end] = [turned(from), turned(to)]
  const corner = width / 2 + halfH - CORNER * scale
  const slabs = [[start.u, end.u, width / 2], [start.v, end.v, halfH], [start.u + start.v, end.u + end.v, corner], [start.u - start.v, end.u - end.v, corner]] as const

  let [enters, leaves] = [0, 1]
  for (const [first, last, half] of slabs) {
    const way = last - first
    if (!way) {
      if (Math.abs(first) > half) return null
      continue
    }
    const [one, other] = [(-half - first) / way, (half - first) / way]
    enters = Math.max(enters, Math.min(one, other))
    leaves = Math.min(leaves, Math.max(one, other))
  }
  if (enters > leaves) return null
  return { x: from.x + (to.x - from.x) * enters, y: from.y + (to.y - from.y) * enters }
}
