/*
 * Paints one frame of fading blade strokes and flying sparks over the plaques. Faded points are
 * dropped first; if neither blades nor sparks remain, the canvas is cleared and false tells the
 * caller to stop asking for frames. Otherwise sparks are drawn beneath the blades. Ages are
 * measured against the scene's `now`, so points and particles must carry times of that same clock.
 * The blade map belongs to the caller and is changed here.
 */
import type { FlashCanvas } from '../../view/flashCanvas'
import type { BladeTrail } from './blades'

export interface SliceParticle {
  x: number
  y: number
  /** How far it flies. */
  tx: number
  ty: number
  size: number
  born: number
  duration: number
}

interface NinjaScene {
  now: number
  particles: readonly SliceParticle[]
  blades: Map<unknown, BladeTrail>
  /** Of the combo. */
  tier: number
  effects: boolean
  lowEffects: boolean
}

type Context = CanvasRenderingContext2D

const BLADE_LIFE = 1000 / 6
/**
 * Indexed by tier, so a tier must stay within 0 to 5.
 */
const BLADE_COLORS = ['118,215,196', '255,200,80', '255,140,90', '255,90,150', '180,100,255', '255,230,90']
const PARTICLE_COLORS = ['#ffd666', '#ff9d4d', '#fff3c4']

const easeOut = (progress: number) => 1 - (1 - progress) ** 2
const between = (value: number) => Math.min(1, Math.max(0, value))

function line(context: Context, points: readonly { x: number, y: number }[], color: string, width: number): void {
  context.strokeStyle = color
  context.lineWidth = width
  context.beginPath()
  // After `beginPath` the first `lineTo` only sets the starting point.
  for (const { x, y } of points) context.lineTo(x, y)
  context.stroke()
}

function drawParticles(context: Context, particles: readonly SliceParticle[], now: number): void {
  particles.forEach(({ x, y, tx, ty, size, born, duration }, index) => {
    const progress = between((now - born) / duration)
    const way = easeOut(progress)
    context.globalAlpha = 1 - progress
    context.fillStyle = PARTICLE_COLORS[index % PARTICLE_COLORS.length]!
    context.beginPath()
    // Seven radians exceed a full turn, so the circle closes. At half its life a spark has covered
    // 0.75 of its way and kept 0.775 of its radius.
    context.arc(x + tx * way, y + ty * way, size * (1 - 0.45 * progress), 0, 7)
    context.fill()
  })
  // Otherwise the blades would inherit the last spark's transparency.
  context.globalAlpha = 1
}

function drawBlade(context: Context, { points }: BladeTrail, { now, tier, lowEffects }: NinjaScene): void {
  const color = BLADE_COLORS[tier]!
  const freshness = (time: number) => between(1 - (now - time) / BLADE_LIFE)
  // Needs at least one point, which `litBlades` ensures.
  const newest = freshness(points.at(-1)!.time)
  if (tier >= 2 && !lowEffects) {
    line(context, points, `rgba(${color},${0.16 * newest})`, 22 + 5 * tier)
    line(context, points, `rgba(${color},${0.22 * newest})`, 13 + 3 * tier)
  }
  // Each piece fades by its own age: at tier 0 its width shrinks from 10 to 2.
  for (let index = 1; index < points.length; index++) {
    const fresh = freshness(points[index]!.time)
    line(context, [points[index - 1]!, points[index]!], `rgba(${color},${fresh})`, fresh * (8 + 2.2 * tier) + 2)
  }
}

/** Drops what has faded of the blades, and gives those of which something is left. */
function litBlades({ blades, now }: NinjaScene): BladeTrail[] {
  for (const [finger, { points, ended }] of blades) {
    while (points.length && now - points[0]!.time > BLADE_LIFE) points.shift()
    // A resting finger keeps its entry, even without points, until its stroke has ended.
    if (ended && !points.length) blades.delete(finger)
  }
  return [...blades.values()].filter(({ points }) => points.length)
}

/** Draws blades and sparks. False when there are none any more. */
export function drawFlashes(canvas: FlashCanvas, scene: NinjaScene): boolean {
  const { effects, now, particles } = scene
  const blades = litBlades(scene)
  if (!particles.length && !blades.length) {
    canvas.clear()
    return false
  }
  const context = canvas.begin()
  // Without a context, true keeps the caller trying on the next frame.
  if (!context) return true
  context.lineCap = context.lineJoin = 'round'
  if (effects) drawParticles(context, particles, now)
  blades.forEach(blade => drawBlade(context, blade, scene))
  return true
}
