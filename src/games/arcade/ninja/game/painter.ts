import type { FlashCanvas } from '../../view/flashCanvas'
import type { BladeTrail } from './blades'
import type { WordPlaque } from './plaques'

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
  demonstration: WordPlaque | null
  /** Of the combo. */
  tier: number
  effects: boolean
  lowEffects: boolean
}

type Context = CanvasRenderingContext2D

const BLADE_LIFE = 1000 / 6
const BLADE_COLORS = ['118,215,196', '255,200,80', '255,140,90', '255,90,150', '180,100,255', '255,230,90']
const PARTICLE_COLORS = ['#ffd666', '#ff9d4d', '#fff3c4']
const GUIDE_LOOP = 1600

const easeOut = (progress: number) => 1 - (1 - progress) ** 2
const between = (value: number) => Math.min(1, Math.max(0, value))

function line(context: Context, points: readonly { x: number, y: number }[], color: string, width: number): void {
  context.strokeStyle = color
  context.lineWidth = width
  context.beginPath()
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
    context.arc(x + tx * way, y + ty * way, size * (1 - 0.45 * progress), 0, 7)
    context.fill()
  })
  context.globalAlpha = 1
}

function drawBlade(context: Context, { points }: BladeTrail, { now, tier, lowEffects }: NinjaScene): void {
  const color = BLADE_COLORS[tier]!
  const freshness = (time: number) => between(1 - (now - time) / BLADE_LIFE)
  const newest = freshness(points.at(-1)!.time)
  if (tier >= 2 && !lowEffects) {
    line(context, points, `rgba(${color},${0.16 * newest})`, 22 + 5 * tier)
    line(context, points, `rgba(${color},${0.22 * newest})`, 13 + 3 * tier)
  }
  for (let index = 1; index < points.length; index++) {
    const fresh = freshness(points[index]!.time)
    line(context, [points[index - 1]!, points[index]!], `rgba(${color},${fresh})`, fresh * (8 + 2.2 * tier) + 2)
  }
}

function drawBlades(context: Context, scene: NinjaScene): void {
  for (const [finger, blade] of scene.blades) {
    while (blade.points.length && scene.now - blade.points[0]!.time > BLADE_LIFE) blade.points.shift()
    if (blade.ended && !blade.points.length) scene.blades.delete(finger)
    else if (blade.points.length > 1) drawBlade(context, blade, scene)
  }
}

/** A hand that swipes over the plaque, again and again. */
function drawGuide(context: Context, { x, y, width }: WordPlaque, { now, effects }: NinjaScene): void {
  const loop = now % GUIDE_LOOP / GUIDE_LOOP
  const alpha = effects ? between(Math.min(loop / 0.2, (0.94 - loop) / 0.2)) : 1
  const way = between(loop / 0.8)
  const hand = effects ? -0.35 + 0.7 * way * way * (3 - 2 * way) : -0.21
  const reach = width * (0.14 + 0.36 * alpha)
  context.save()
  context.translate(x, y)
  context.rotate(-28 * Math.PI / 180)
  context.globalAlpha = alpha
  line(context, [{ x: -reach, y: 0 }, { x: reach, y: 0 }], 'rgb(255 255 255 / .35)', 14)
  line(context, [{ x: -reach, y: 0 }, { x: reach, y: 0 }], '#fff', 4)
  context.translate(hand * width, 11)
  context.rotate(28 * Math.PI / 180)
  context.font = '40px system-ui'
  context.textAlign = 'center'
  context.textBaseline = 'top'
  context.fillText('👆', 0, 0)
  context.restore()
}

/** Draws what flashes over the plaques: blades, sparks, and the hand that shows how to cut. */
export function drawFlashes(canvas: FlashCanvas, scene: NinjaScene): void {
  const { demonstration, effects, now, particles, blades } = scene
  const isGuiding = demonstration && !demonstration.sliced
  canvas.clear()
  const context = particles.length || blades.size || isGuiding ? canvas.show() : null
  if (!context) return
  context.lineCap = context.lineJoin = 'round'
  if (effects) drawParticles(context, particles, now)
  drawBlades(context, scene)
  if (isGuiding) drawGuide(context, demonstration, scene)
}
