import { CORNER, type NinjaMetrics, TRAIL_LENGTH, type TrailPoint, type WordPlaque } from './plaques'
import './plaques.css'

/** Of a trail the sparkle is this old. */
const SPARKLE_AGE = 530

interface Figure { plaque: HTMLElement, trail: HTMLElement, sparkle: HTMLElement }

const place = ({ x, y }: { x: number, y: number }) => `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`

function createFigure({ text, width, angle, fontSize }: WordPlaque, { halfH, scale }: NinjaMetrics): Figure {
  const plaque = document.createElement('div')
  plaque.className = 'plaque'
  plaque.style.setProperty('--corner', `${CORNER * scale}px`)
  const [trail, sparkle, board, letters] = ['i', 'u', 'b', 'span'].map(name => document.createElement(name)) as [HTMLElement, HTMLElement, HTMLElement, HTMLElement]
  letters.className = 'kai'
  letters.textContent = text
  letters.style.fontSize = `${fontSize}px`
  Object.assign(board.style, { width: `${width}px`, height: `${2 * halfH}px`, rotate: `${angle}rad` })
  board.append(letters)
  plaque.append(trail, sparkle, board)
  return { plaque, trail, sparkle }
}

/** A streak of light from the plaque to where it was a moment ago. */
function drawTrail({ trail, sparkle }: Figure, { x, y, trail: points }: WordPlaque, now: number): void {
  const [oldest] = points
  const way = oldest ? { x: oldest.x - x, y: oldest.y - y } : { x: 0, y: 0 }
  trail.style.transform = `rotate(${Math.atan2(-way.x, way.y).toFixed(3)}rad) scaleY(${(Math.hypot(way.x, way.y) / 100).toFixed(3)})`
  const old: TrailPoint | undefined = points.find(({ time }) => now - time < SPARKLE_AGE)
  const hasSparkle = !!old && now - oldest!.time > TRAIL_LENGTH / 2
  sparkle.style.transform = hasSparkle ? place({ x: old.x - x, y: old.y - y }) : 'scale(0)'
}

/** Shows flying plaques as elements that only move: on a canvas, a phone would paint the whole field anew in every frame. */
export function createPlaqueLayer(host: Element) {
  const figures = new Map<WordPlaque, Figure>()
  let fieldWidth = 0

  function keep(plaques: readonly WordPlaque[]): void {
    for (const [plaque, figure] of figures) {
      if (plaques.includes(plaque)) continue
      figure.plaque.remove()
      figures.delete(plaque)
    }
  }

  return {
    clear: () => keep([]),
    show(plaques: readonly WordPlaque[], now: number, metrics: NinjaMetrics, width: number): void {
      // Another field has plaques of another size.
      keep(width === fieldWidth ? plaques : [])
      fieldWidth = width
      for (const plaque of plaques) {
        let figure = figures.get(plaque)
        if (!figure) {
          figure = createFigure(plaque, metrics)
          figures.set(plaque, figure)
          host.append(figure.plaque)
        }
        figure.plaque.style.transform = place(plaque)
        figure.plaque.classList.toggle('cut', plaque.sliced)
        if (!plaque.sliced) drawTrail(figure, plaque, now)
      }
    },
  }
}
