import { CORNER, type NinjaMetrics, type WordPlaque } from './plaques'
import './plaques.css'

interface Figure { element: HTMLElement, motions: Animation[], isFlying?: boolean }

/** Of a trail, in steps of a flight: how long it is, and how old its sparkle. */
const TRAIL = 15
const SPARKLE = 11

interface Way { x: number, y: number }

const place = ({ x, y }: Way) => `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`

/** Turns a streak that hangs down by 100 pixels, and stretches it to the end of a way. */
function stretch({ x, y }: Way): string {
  const length = Math.hypot(x, y) || 1
  return `matrix(${[y / length, -x / length, x / 100, y / 100].map(part => part.toFixed(3)).join()}, 0, 0)`
}

/** From each moment of a flight the way back to an earlier one. */
const back = (path: WordPlaque['path'], steps: number): Way[] => path.map(({ x, y }, step) => {
  const earlier = path[Math.max(0, step - steps)]!
  return { x: earlier.x - x, y: earlier.y - y }
})

function createFigure({ text, width, angle, fontSize, path, step }: WordPlaque, { halfH, scale }: NinjaMetrics): Figure {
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

  const move = (element: HTMLElement, transforms: string[]) =>
    element.animate(transforms.map(transform => ({ transform })), { duration: (path.length - 1) * step, fill: 'both' })
  const motions = [move(plaque, path.map(place)), move(trail, back(path, TRAIL).map(stretch)), move(sparkle, back(path, SPARKLE).map(place))]
  return { element: plaque, motions }
}

/** Shows flying plaques as elements. The browser is told their whole flight at once: a new place in every frame would keep a cheap phone busy. */
export function createPlaqueLayer(host: Element) {
  const figures = new Map<WordPlaque['path'], Figure>()

  return {
    /** `now` is the time of the flights, which may stand still. */
    show(plaques: readonly WordPlaque[], now: number, isStill: boolean, metrics: NinjaMetrics): void {
      const begun = performance.now() - now
      for (const [path, { element }] of figures) {
        if (plaques.some(plaque => plaque.path === path)) continue
        element.remove()
        figures.delete(path)
      }
      for (const plaque of plaques) {
        let figure = figures.get(plaque.path)
        if (!figure) {
          figure = createFigure(plaque, metrics)
          figures.set(plaque.path, figure)
          host.append(figure.element)
        }
        figure.element.classList.toggle('cut', plaque.sliced)
        const isFlying = !isStill && !plaque.sliced
        if (isFlying === figure.isFlying) continue
        figure.isFlying = isFlying
        for (const motion of figure.motions) {
          // `play()` would begin a few frames later on a slow phone, and the picture stay behind the game.
          if (isFlying) motion.startTime = begun + plaque.thrownAt
          else {
            motion.pause()
            motion.currentTime = now - plaque.thrownAt
          }
        }
      }
    },
  }
}
