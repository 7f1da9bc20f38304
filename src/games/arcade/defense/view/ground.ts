import { FIELD, PATH, SCHOOL, TOWER_PLACES } from '../battle/rules'

type Context = CanvasRenderingContext2D

/** Who comes out of the forest is seen before the first shot falls. */
const EDGE = 24

/** Where the points of the field lie on the canvas. On a tablet the way is drawn higher, and the figures a little larger. */
export function layoutOf({ width, height }: { width: number, height: number }) {
  const across = width / (EDGE + FIELD.width)
  const down = Math.min(height / FIELD.height, 1.5 * across)
  const top = (height - FIELD.height * down) / 2
  return {
    scale: Math.min(1.2 * across, down),
    x: (x: number) => (EDGE + x) * across,
    y: (y: number) => top + y * down,
  }
}

export type Layout = ReturnType<typeof layoutOf>

function paintWay(context: Context, { scale, x, y }: Layout): void {
  context.lineCap = context.lineJoin = 'round'
  for (const [color, width] of [['#c79f5f', 37], ['#f2dcae', 31]] as const) {
    context.strokeStyle = color
    context.lineWidth = width * scale
    context.beginPath()
    context.moveTo(x(-2 * EDGE), y(PATH[0][1]))
    for (const [pointX, pointY] of PATH) context.lineTo(x(pointX), y(pointY))
    context.stroke()
  }
}

function paintPlace(context: Context, { scale, x, y }: Layout, place: { x: number, y: number }): void {
  context.beginPath()
  context.ellipse(x(place.x), y(place.y) + 17 * scale, 18 * scale, 8 * scale, 0, 0, 7)
  context.fillStyle = 'rgb(255 255 255 / .28)'
  context.fill()
  context.setLineDash([4 * scale, 4 * scale])
  context.strokeStyle = 'rgb(60 110 40 / .45)'
  context.lineWidth = 1.5 * scale
  context.stroke()
  context.setLineDash([])
}

function paintSchool(context: Context, { scale, x, y }: Layout): void {
  context.save()
  context.translate(x(FIELD.width) - 34 * scale, y(SCHOOL.y) + 20 * scale)
  context.scale(scale, scale)
  context.fillStyle = '#fff1da'
  context.fillRect(-27, -38, 54, 38)
  context.fillStyle = '#ff7f6b'
  context.beginPath()
  for (const [pointX, pointY] of [[-32, -37], [0, -62], [32, -37]]) context.lineTo(pointX!, pointY!)
  context.fill()
  context.fillStyle = '#8b5a2b'
  context.fillRect(-7, -17, 14, 17)
  context.fillStyle = '#8dd0f7'
  for (const left of [-22, 12]) context.fillRect(left, -29, 10, 9)
  context.fillStyle = '#ffc53d'
  context.beginPath()
  context.arc(0, -44, 6, Math.PI, 0)
  context.lineTo(8, -41)
  context.lineTo(-8, -41)
  context.fill()
  context.restore()
}

/** What stands still: the way from the forest, the places for towers, and the school. */
export function paintGround(context: Context, layout: Layout, { width, height }: { width: number, height: number }): void {
  context.clearRect(0, 0, width, height)
  paintWay(context, layout)
  for (const place of TOWER_PLACES) paintPlace(context, layout, place)
  paintSchool(context, layout)
}
