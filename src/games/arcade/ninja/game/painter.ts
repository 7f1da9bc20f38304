import { paintSprite } from '@/platform/canvas'
import type { BladeTrail } from './blades'
import { CORNER, CUT_ANIMATION, type NinjaMetrics, TRAIL_LENGTH, type TrailPoint, type WordPlaque } from './plaques'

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
  field: { width: number, height: number }
  metrics: NinjaMetrics
  now: number
  plaques: readonly WordPlaque[]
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
const TRAIL_PIECES = 5
/** Of a trail the sparkle is this old. */
const SPARKLE_AGE = 530.4
/** Room for the shadow around a painted plaque. */
const MARGIN = 16
const MOST_SPRITES = 16

const easeOut = (progress: number) => 1 - (1 - progress) ** 2
const between = (value: number) => Math.min(1, Math.max(0, value))

function octagon(context: Context, width: number, height: number, corner: number): void {
  const [right, bottom] = [width / 2, height / 2]
  const points = [[-right + corner, -bottom], [right - corner, -bottom], [right, -bottom + corner], [right, bottom - corner], [right - corner, bottom], [-right + corner, bottom], [-right, bottom - corner], [-right, -bottom + corner]]
  context.beginPath()
  points.forEach(([x, y]) => context.lineTo(x!, y!))
  context.closePath()
}

function paintPlaque(context: Context, { text, width, fontSize }: WordPlaque, { halfH, scale }: NinjaMetrics): void {
  const height = 2 * halfH
  context.translate(width / 2 + MARGIN, halfH + MARGIN)
  context.save()
  context.shadowColor = 'rgb(60 20 0 / .35)'
  context.shadowBlur = 10
  context.shadowOffsetY = 4
  context.translate(0, 4 * scale)
  context.fillStyle = '#a8430c'
  octagon(context, width, height, CORNER * scale)
  context.fill()
  context.restore()

  context.fillStyle = '#ffe0a8'
  octagon(context, width, height, CORNER * scale)
  context.fill()
  const inset = 4 * scale
  const face = context.createLinearGradient(0, -halfH, 0, halfH)
  face.addColorStop(0, '#f98a2c')
  face.addColorStop(1, '#d9560f')
  context.fillStyle = face
  octagon(context, width - 2 * inset, height - 2 * inset, (CORNER - 2) * scale)
  context.fill()

  context.fillStyle = '#fff'
  context.font = `600 ${fontSize}px 楷体, 'Kaiti SC', KaiTi, STKaiti, serif`
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.fillText(text, 0, fontSize * 0.05, width - 56 * scale)
}

function line(context: Context, points: readonly { x: number, y: number }[], color: string, width: number): void {
  context.strokeStyle = color
  context.lineWidth = width
  context.beginPath()
  for (const { x, y } of points) context.lineTo(x, y)
  context.stroke()
}

function drawSparkle(context: Context, { x, y }: TrailPoint, radius: number): void {
  context.fillStyle = 'rgb(255 245 200 / .8)'
  context.beginPath()
  for (let index = 0; index < 8; index++) {
    const reach = index % 2 ? radius * 0.3 : radius
    context.lineTo(x + reach * Math.cos(index * Math.PI / 4), y + reach * Math.sin(index * Math.PI / 4))
  }
  context.fill()
}

function drawPlaqueTrail(context: Context, { trail }: WordPlaque, now: number, scale: number): void {
  const step = Math.max(1, Math.ceil(trail.length / TRAIL_PIECES))
  // Round ends would show where the pieces meet.
  context.lineCap = 'butt'
  for (let from = 0; from < trail.length - 1; from += step) {
    const piece = trail.slice(from, from + step + 1)
    const strength = Math.sqrt(between(1 - (now - piece.at(-1)!.time) / TRAIL_LENGTH))
    line(context, piece, `rgb(255 190 90 / ${0.14 * strength})`, 44 * scale)
    line(context, piece, `rgb(255 255 255 / ${0.35 * strength})`, 5 * scale)
    line(context, piece.map(({ x, y }) => ({ x: x + 19 * scale, y })), `rgb(255 205 90 / ${0.4 * strength})`, 4 * scale)
  }
  context.lineCap = 'round'
  const old = trail.filter(({ time }) => now - time >= SPARKLE_AGE).at(-1)
  if (old) drawSparkle(context, old, 9 * scale)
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

/** Draws the field of flying plaques. Each is painted once. */
export function createNinjaPainter() {
  const sprites = new Map<string, HTMLCanvasElement>()

  function spriteOf(plaque: WordPlaque, metrics: NinjaMetrics): HTMLCanvasElement {
    const key = `${plaque.text} ${plaque.width} ${plaque.fontSize}`
    const known = sprites.get(key)
    if (known) return known
    if (sprites.size >= MOST_SPRITES) sprites.clear()
    const sprite = paintSprite(plaque.width + 2 * MARGIN, 2 * metrics.halfH + 2 * MARGIN, context => paintPlaque(context, plaque, metrics))
    sprites.set(key, sprite)
    return sprite
  }

  function drawPlaque(context: Context, plaque: WordPlaque, { metrics, now }: NinjaScene): void {
    const cut = plaque.sliced ? easeOut(between((now - plaque.slicedAt) / CUT_ANIMATION)) : 0
    if (cut === 1) return
    const [width, height] = [plaque.width + 2 * MARGIN, 2 * metrics.halfH + 2 * MARGIN]
    context.save()
    context.globalAlpha = 1 - cut
    context.translate(plaque.x, plaque.y)
    context.rotate(plaque.angle + cut * 32 * Math.PI / 180)
    context.scale(1 + 0.3 * cut, 1 + 0.3 * cut)
    context.drawImage(spriteOf(plaque, metrics), -width / 2, -height / 2, width, height)
    context.restore()
  }

  function clear(context: Context | null, { width, height }: NinjaScene['field']): void {
    context?.clearRect(0, 0, width, height)
  }

  return {
    clear,
    /** The letters have another font by now. */
    repaint: () => sprites.clear(),
    draw(context: Context, scene: NinjaScene): void {
      const { plaques, demonstration, effects, now, metrics, field } = scene
      clear(context, field)
      context.lineCap = context.lineJoin = 'round'
      const shown = (demonstration ? [demonstration] : plaques).filter(({ sliced }) => effects || !sliced)
      if (effects && !demonstration) plaques.forEach(plaque => plaque.active && drawPlaqueTrail(context, plaque, now, metrics.scale))
      shown.forEach(plaque => drawPlaque(context, plaque, scene))
      if (effects) drawParticles(context, scene.particles, now)
      drawBlades(context, scene)
      if (demonstration && !demonstration.sliced) drawGuide(context, demonstration, scene)
    },
  }
}
