/**
 * The abilities of a learning report, the errors of a dictation, how far a review has come, or how the time was shared
 * between reading, reciting and listening.
 */
export type ChartKind = 'ability' | 'practice' | 'review' | 'times'

/**
 * What the values mean depends on the kind: scores out of 100 for ability, a share from 0 to 1 and
 * then a count for practice, one percentage for review, and three percentages for times.
 */
type Draw = (context: CanvasRenderingContext2D, values: readonly number[]) => void

/** Every chart is drawn on a square of so many units. */
export const CHART_SIDE = 100

const CENTRE = CHART_SIDE / 2
const TURN = 2 * Math.PI
/**
 * Canvas angles start at three o'clock and grow clockwise, so a quarter turn back is twelve
 * o'clock.
 */
const UP = -TURN / 4

const colours = { green: '#00ba93', greenFill: 'rgb(0 186 147 / .28)', pale: '#e4f7f1', line: '#c3e8de', wrong: '#f7370c', ink: '#333333' }

/**
 * The fallback to 0 is needed for NaN, which Math.min and Math.max would pass on into the drawing.
 */
const share = (value: number): number => Math.min(1, Math.max(0, value || 0))

/** A pentagon for five values, its first corner on top and the others clockwise. */
function outline(context: CanvasRenderingContext2D, radii: number[]): void {
  context.beginPath()
  // The first lineTo of a new path only sets its starting point, so no moveTo is needed.
  radii.forEach((radius, index) => {
    const angle = UP + index * TURN / radii.length
    context.lineTo(CENTRE + radius * Math.cos(angle), CENTRE + radius * Math.sin(angle))
  })
  context.closePath()
}

const drawAbility: Draw = (context, values) => {
  const outer = 46
  context.lineJoin = 'round'
  context.lineWidth = 0.6
  context.strokeStyle = colours.line
  // From the largest to the smallest, at radii 46, 34.5, 23 and 11.5: each fill covers the middle
  // of the one before, which leaves bands.
  for (const [step, fill] of [[1, colours.pale], [0.75, '#fff'], [0.5, colours.pale], [0.25, '#fff']] as const) {
    outline(context, values.map(() => outer * step))
    context.fillStyle = fill
    context.fill()
    context.stroke()
  }
  values.forEach((_, index) => {
    // With every other corner at the centre the outline shrinks to a single spoke.
    outline(context, values.map((_, axis) => axis === index ? outer : 0))
    context.stroke()
  })

  // Even a beginner sees a shape instead of a dot.
  const radii = values.map(score => Math.max(2, outer * share(score / 100)))
  outline(context, radii)
  context.fillStyle = colours.greenFill
  context.fill()
  context.lineWidth = 1.4
  context.strokeStyle = colours.green
  context.stroke()
  // The dots come last so that their white middles lie over the outline. They keep its green
  // stroke.
  radii.forEach((radius, index) => {
    const angle = UP + index * TURN / radii.length
    context.beginPath()
    context.arc(CENTRE + radius * Math.cos(angle), CENTRE + radius * Math.sin(angle), 1.8, 0, TURN)
    context.fillStyle = '#fff'
    context.fill()
    context.stroke()
  })
}

/**
 * Draws a full pale ring and over it the coloured part, clockwise from the top. A part of 0.25
 * ends at three o'clock. The ring reaches 40 + 7 = 47 units from the centre, within the 50 there
 * are.
 */
function drawRing(context: CanvasRenderingContext2D, part: number, colour: string): void {
  const radius = 40
  context.lineWidth = 14
  context.beginPath()
  context.arc(CENTRE, CENTRE, radius, 0, TURN)
  context.strokeStyle = colours.pale
  context.stroke()
  if (!part) return
  context.lineCap = 'round'
  context.beginPath()
  context.arc(CENTRE, CENTRE, radius, UP, UP + part * TURN)
  context.strokeStyle = colour
  context.stroke()
}

const drawPractice: Draw = (context, [errors = 0, count = 0]) => {
  drawRing(context, share(errors), colours.wrong)
  context.font = 'bold 30px sans-serif'
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.fillStyle = colours.ink
  // The hole of the ring is 66 units wide, so a long number is squeezed into 58 and stays clear of
  // the ring.
  context.fillText(String(count), CENTRE, CENTRE + 2, 58)
}

const drawReview: Draw = (context, [percent = 0]) => drawRing(context, share(percent / 100), colours.green)

const activities = [{ title: '读文章', colour: '#02e0ac' }, { title: '背文章', colour: '#01cd9d' }, { title: '听文章', colour: '#00b188' }]

const drawTimes: Draw = (context, percents) => {
  const [radius, size] = [40, 5]
  let angle = 0
  // Each slice starts where the last one ended, from three o'clock on: 50, 30 and 20 percent end
  // at 180, 288 and 360 degrees. Empty slices are dropped after the mapping, so the others keep
  // their own title and colour.
  const slices = activities.map(({ title, colour }, index) => {
    const percent = percents[index] ?? 0
    const start = angle
    angle += percent / 100 * TURN
    return { title, colour, percent, start, end: angle }
  }).filter(({ percent }) => percent > 0)

  for (const { colour, start, end } of slices) {
    context.beginPath()
    context.moveTo(CENTRE, CENTRE)
    context.arc(CENTRE, CENTRE, radius, start, end)
    context.fillStyle = colour
    context.fill()
  }
  Object.assign(context, { strokeStyle: '#fff', fillStyle: '#fff', lineWidth: 0.5, font: `bold ${size}px sans-serif`, textAlign: 'center', textBaseline: 'middle' })
  // A second pass, because a slice filled later could cover the lines and labels of an earlier
  // one. Each slice draws just its end, which is also the start of the next.
  for (const { title, percent, start, end } of slices) {
    context.beginPath()
    context.moveTo(CENTRE, CENTRE)
    context.lineTo(CENTRE + radius * Math.cos(end), CENTRE + radius * Math.sin(end))
    context.stroke()
    const middle = (start + end) / 2
    const [x, y] = [CENTRE + 0.6 * radius * Math.cos(middle), CENTRE + 0.6 * radius * Math.sin(middle)]
    context.fillText(`${percent.toFixed(2)}%`, x, y - 0.75 * size, 0.8 * radius)
    context.fillText(title, x, y + 0.75 * size, 0.8 * radius)
  }
}

const kinds: Record<ChartKind, Draw> = { ability: drawAbility, practice: drawPractice, review: drawReview, times: drawTimes }

/**
 * Expects a context scaled so that CHART_SIDE units span the canvas. Saving and restoring keeps
 * one chart's line caps, fonts and alignment out of the next drawing.
 */
export function drawChart(context: CanvasRenderingContext2D, kind: ChartKind, values: readonly number[]): void {
  context.clearRect(0, 0, CHART_SIDE, CHART_SIDE)
  context.save()
  kinds[kind](context, values)
  context.restore()
}
