/*
 * Paints monsters, towers and barrels on small canvases, so that a frame only has to copy
 * pictures. The paint functions work in points of the field, and figure scales them to the size at
 * which the picture is shown. createFigures keeps what it has painted in one map for its scale;
 * another scale needs a new set.
 */
import { paintSprite, roundedRect } from '@/platform/canvas'
import type { MonsterKind } from '../battle/rules'

type Context = CanvasRenderingContext2D

interface Figure {
  picture: HTMLCanvasElement
  /** In CSS pixels. */
  width: number
  height: number
}

const MONSTERS: Record<MonsterKind['name'], { width: number, height: number, body: string, line: string }> = {
  walker: { width: 34, height: 37, body: '#7fc75a', line: '#4b8f2c' },
  runner: { width: 29, height: 33, body: '#ff8f7d', line: '#c9503d' },
  giant: { width: 48, height: 52, body: '#ab93ea', line: '#6d52bd' },
  boss: { width: 70, height: 76, body: '#7461c9', line: '#3f2f8a' },
}

const TOWER = { width: 40, height: 54 }
/**
 * The height also gives the round end its place: its middle is 6 points from the left and from the
 * top, and the painter turns the barrel there.
 */
const BARREL = { width: 26, height: 12 }

/** `paint` draws in points of the field. */
function figure(width: number, height: number, scale: number, paint: (context: Context) => void): Figure {
  // A walker of 34 by 37 points is 51 by 55.5 CSS pixels at a scale of 1.5.
  const size = { width: width * scale, height: height * scale }
  const picture = paintSprite(size.width, size.height, (context) => {
    context.scale(scale, scale)
    context.lineCap = context.lineJoin = 'round'
    paint(context)
  })
  return { picture, ...size }
}

function circle(context: Context, x: number, y: number, radius: number, color: string): void {
  context.fillStyle = color
  context.beginPath()
  // Anything above 2π, about 6.28, gives a full circle.
  context.arc(x, y, radius, 0, 7)
  context.fill()
}

function paintCrown(context: Context, middle: number, top: number, size: number): void {
  context.fillStyle = '#ffc53d'
  context.beginPath()
  // Without a starting point the first lineTo only sets one. The corners are counted in sizes from
  // the middle of the crown's lower edge, and the highest peak is 1.1 sizes above it.
  for (const [x, y] of [[-1, 0], [-1.1, -0.9], [-0.5, -0.45], [0, -1.1], [0.5, -0.45], [1.1, -0.9], [1, 0]]) context.lineTo(middle + x! * size, top + y! * size)
  context.fill()
}

/** A round head on little feet, with feelers; the boss wears a crown instead. */
function paintMonster(context: Context, name: MonsterKind['name']): void {
  const { width, height, body, line } = MONSTERS[name]
  const middle = width / 2
  const radius = width * 0.44
  const top = height * 0.24
  // Four feet, each two of these wide, fill the body's width exactly.
  const foot = radius / 4
  context.strokeStyle = line
  context.lineWidth = width * 0.06
  // Feelers come before the body, which then covers their roots.
  if (name !== 'boss') {
    for (const side of [-1, 1]) {
      context.beginPath()
      context.moveTo(middle + side * radius * 0.4, top + radius * 0.2)
      context.quadraticCurveTo(middle + side * radius * 0.45, top * 0.4, middle + side * radius * 0.85, top * 0.45)
      context.stroke()
    }
  }
  context.fillStyle = body
  context.beginPath()
  context.arc(middle, top + radius, radius, Math.PI, 0)
  context.lineTo(middle + radius, height - foot)
  // From right to left, each half circle bulging down to the lower edge of the picture; closePath
  // then draws the left side up to the head.
  for (let index = 0; index < 4; index++) context.arc(middle + radius - foot * (2 * index + 1), height - foot, foot, 0, Math.PI)
  context.closePath()
  context.fill()

  for (const side of [-1, 1]) {
    circle(context, middle + side * radius * 0.38, top + radius * 0.8, radius * 0.27, '#fff')
    // Both pupils sit a little to the right of their eyes, so the monster looks that way.
    circle(context, middle + side * radius * 0.38 + radius * 0.07, top + radius * 0.82, radius * 0.14, '#2b2140')
  }
  context.beginPath()
  // The lower part of a circle, a smile, in the line color set at the start, since circle changes
  // only the fill.
  context.arc(middle, top + radius * 1.15, radius * 0.25, 0.3, Math.PI - 0.3)
  context.stroke()
  if (name !== 'boss') return
  // Three points below the top of the head, so that the crown sits on it. For the boss its peak
  // ends about 2.6 points under the picture's edge, so a larger crown would soon be cut off.
  paintCrown(context, middle, top + 3, radius * 0.55)
  for (const side of [-1, 1]) {
    context.beginPath()
    context.moveTo(middle + side * radius * 0.68, top + radius * 0.42)
    // The brows fall towards the middle, which makes the boss look grim.
    context.lineTo(middle + side * radius * 0.18, top + radius * 0.6)
    context.stroke()
  }
}

/** Taller and prouder with every class. */
function paintTower(context: Context, color: string, glow: string, level: number): void {
  const { width, height } = TOWER
  const middle = width / 2
  // The foot stays where it is and the tower grows upwards: level 0 starts at 16 and is 11 to each
  // side, level 2 starts at 10 and is 14 to each side.
  const top = 16 - 3 * level
  const half = 11 + 1.5 * level
  context.fillStyle = 'rgb(40 70 20 / .22)'
  context.beginPath()
  context.ellipse(middle, height - 5, 17, 5, 0, 0, 7)
  context.fill()

  context.fillStyle = '#8d7f9b'
  context.beginPath()
  // Wider at the foot than above: 24 against 18 points at level 0.
  for (const [x, y] of [[-half + 2, top + 8], [half - 2, top + 8], [half + 1, height - 5], [-half - 1, height - 5]]) context.lineTo(middle + x!, y!)
  context.fill()
  context.fillStyle = 'rgb(255 255 255 / .2)'
  context.fillRect(middle - half + 2, top + 8, 5, height - top - 13)

  context.fillStyle = color
  context.fillRect(middle - half - 2, top + 5, 2 * half + 4, 10)
  // The outer two battlements end flush with the band below, and all three reach 3 points into it,
  // so no gap shows.
  for (const x of [-half - 2, -3, half - 4]) context.fillRect(middle + x, top, 6, 8)
  context.fillStyle = glow
  context.beginPath()
  context.arc(middle, height - 17, 4, Math.PI, 0)
  context.lineTo(middle + 4, height - 10)
  context.lineTo(middle - 4, height - 10)
  context.fill()
  if (level === 2) paintCrown(context, middle, top + 1, 6)
}

function paintBarrel(context: Context, color: string): void {
  const { width, height } = BARREL
  context.fillStyle = '#4d4260'
  context.beginPath()
  roundedRect(context, height / 2, 2, width - height / 2, height - 4, 3)
  context.fill()
  circle(context, height / 2, height / 2, height / 2, '#4d4260')
  circle(context, height / 2, height / 2, height / 4, color)
}

/** Paints each figure once for a scale. */
export function createFigures(scale: number) {
  const known = new Map<string, Figure>()
  function once(key: string, create: () => Figure): Figure {
    const figure = known.get(key) ?? create()
    known.set(key, figure)
    return figure
  }
  return {
    monster: (name: MonsterKind['name']) => once(name, () => figure(MONSTERS[name].width, MONSTERS[name].height, scale, context => paintMonster(context, name))),
    tower: (color: string, glow: string, level: number) => once(color, () => figure(TOWER.width, TOWER.height, scale, context => paintTower(context, color, glow, level))),
    // Everything shares one map, so the prefix keeps a barrel apart from a tower of the same
    // color.
    barrel: (color: string) => once(`barrel ${color}`, () => figure(BARREL.width, BARREL.height, scale, context => paintBarrel(context, color))),
  }
}

export type Figures = ReturnType<typeof createFigures>
