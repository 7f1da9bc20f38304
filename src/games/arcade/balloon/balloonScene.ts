/*
 * Keeps the balloons as page elements and draws lasers and sparks on a canvas. The game hands over
 * its balloon objects through `showBalloons`, which matches them to elements; `fire` adds lights
 * aimed at such an element, and `draw` paints and ages them until none is left. Places arrive as
 * percentages and become pixels by the latest measurement, so a new size places the balloons
 * again. `fire` has to come before the `showBalloons` call that drops its balloon, or the aim is
 * lost.
 */
import { onScopeDispose } from 'vue'
import { urlBases } from '@/core/config/settings'
import { watchSize } from '@/platform/canvas'
import { createFlashCanvas } from '../view/flashCanvas'
import type { PlayField } from '../view/playField'
import { type Balloon, type BalloonScene, balloonText } from './game/balloonGame'
import './balloons.css'

interface Laser { from: Point, to: Point, color: string, life: number }
interface Spark { x: number, y: number, vx: number, vy: number, size: number, color: string, life: number }
interface Point { x: number, y: number }

const PICTURE = `${urlBases.static}/assets/teach/pc/images/qqdzz_qiqiu_v2.png`
/** Of a balloon's width: so far may it stand out at the left and at the right while its letters stay whole. */
const OUTSIDE = 0.08
/**
 * Both lives are in milliseconds, while `draw` is told seconds.
 */
const LASER_LIFE = 250
const SPARK_LIFE = 500

/**
 * Only the three colour parts, because the drawing code puts them into `rgba()` with an opacity
 * that changes.
 */
const laserColor = (combo: number) => combo >= 10 ? '255,100,100' : combo >= 5 ? '255,200,50' : '100,200,255'

/** Balloons are elements that only move, in a sky that the page has made. Their places never pass through the page's state. */
function createBalloonElement(balloon: Balloon): HTMLElement {
  const element = document.createElement('div')
  element.className = `balloon color-${balloon.color}`
  const picture = document.createElement('img')
  Object.assign(picture, { src: PICTURE, alt: '' })
  // Lasers aim at the middle of this element: `fire` finds it by its tag, so a second `i` before
  // it would move the aim.
  const lock = document.createElement('i')
  const text = document.createElement('b')
  const content = balloonText(balloon)
  text.textContent = content
  const isWord = balloon.prompt === 'word'
  text.className = isWord ? 'kai' : 'pinyin'
  // A word counts its characters, pinyin its syllables between spaces; from three on the text is
  // long.
  text.classList.toggle('long', (isWord ? content : content.split(' ')).length > 2)
  element.append(picture, lock, text)
  return element
}

/** Draws the balloons, and the lasers over them, for as long as the scope in which it is created. `area` holds the sky ("p-sky") and, in each answer, what it shoots from ("muzzle"). */
export function createBalloonScene(area: HTMLElement, field: Pick<PlayField, 'size' | 'context'>, hasEffects: () => boolean, random = Math.random): BalloonScene {
  const sky = area.querySelector<HTMLElement>('.p-sky')!
  // Holds only balloons still in the game. One that is fading out has left the map but not yet the
  // page.
  const elements = new Map<Balloon, HTMLElement>()
  let lasers: Laser[] = []
  let sparks: Spark[] = []
  const canvas = createFlashCanvas(field)
  let width = 0
  let height = 0
  /** A balloon's width. */
  let size = 0

  /** In pixels: older iPhones know no units of a container. */
  function place({ style }: HTMLElement, { x, y }: Balloon): void {
    // `x` is the balloon's middle in percent. In a sky 400 wide with balloons of 120, x = 0 would
    // give -60 and is held at -9.6, and x = 100 would give 340 and is held at 289.6.
    const left = Math.min(width - (1 - OUTSIDE) * size, Math.max(-OUTSIDE * size, x / 100 * width - size / 2))
    style.transform = `translate(${left.toFixed(1)}px, ${(y / 100 * height).toFixed(1)}px)`
  }

  function measure(): void {
    width = sky.clientWidth
    height = sky.clientHeight
    // A sky of 375 by 600 gives the smaller of 112.5 and 204, so 112.5. The result stays between
    // 104 and 200 pixels, whatever the sky measures.
    size = Math.min(200, Math.max(104, Math.min(0.3 * width, 0.34 * height)))
    sky.style.setProperty('--balloon', `${size}px`)
    elements.forEach(place)
  }
  // Measured at once, since `place` would otherwise work with a width and height of 0 until the
  // size is next reported.
  measure()
  onScopeDispose(watchSize(sky, measure))

  /** The middle of an element, in the canvas's own pixels. */
  function centreOf(element: Element | null | undefined): Point | null {
    if (!element) return null
    const [inner, outer] = [element.getBoundingClientRect(), area.getBoundingClientRect()]
    return { x: inner.left - outer.left + inner.width / 2, y: inner.top - outer.top + inner.height / 2 }
  }

  function drawLaser(context: CanvasRenderingContext2D, { from, to, color, life }: Laser): void {
    // Falls from 1 to 0: after 125 of its 250 ms a laser has 0.5, and its coloured beam has shrunk
    // from 14 to 10 pixels. The white line is drawn last to lie on top, keeps its width and merely
    // fades.
    const strength = life / LASER_LIFE
    const beam = (style: string, width: number) => {
      Object.assign(context, { strokeStyle: style, lineWidth: width })
      context.beginPath()
      context.moveTo(from.x, from.y)
      context.lineTo(to.x, to.y)
      context.stroke()
    }
    // Two wide strokes glow like a blur, which cheap phones draw slowly.
    if (hasEffects()) beam(`rgba(${color},${0.25 * strength})`, 22 + 8 * strength)
    beam(`rgba(${color},${strength})`, 6 + 8 * strength)
    beam(`rgba(255,255,255,${strength})`, 3)
  }

  return {
    // Balloons are compared as objects, not by id, so the game has to pass the same objects each
    // time; a copy would fade out the old element and add a new one.
    showBalloons(balloons, targetId): void {
      for (const [balloon, element] of elements) {
        if (balloons.includes(balloon)) continue
        element.classList.remove('targeted')
        element.classList.add('gone')
        // The element stays until its animation ends. Its map entry goes at once, so nothing moves
        // it any more; deleting from a map while looping over it is allowed.
        element.onanimationend = () => element.remove()
        elements.delete(balloon)
      }
      for (const balloon of balloons) {
        if (elements.has(balloon)) continue
        const element = createBalloonElement(balloon)
        elements.set(balloon, element)
        place(element, balloon)
        sky.append(element)
      }
      for (const [balloon, element] of elements) {
        element.classList.toggle('targeted', balloon.id === targetId)
        place(element, balloon)
      }
    },

    fire(answer, balloon, combo): Point {
      // Without an element the laser goes to the middle of the top edge, and without a muzzle it
      // starts straight below its aim.
      const to = centreOf(elements.get(balloon)?.querySelector('i')) ?? { x: field.size.width / 2, y: 0 }
      const from = centreOf(area.querySelectorAll('.muzzle')[answer]) ?? { x: to.x, y: field.size.height }
      const color = laserColor(combo)
      lasers.push({ from, to, color, life: LASER_LIFE })
      // A combo of 0 gives 8 sparks, 5 gives 10, and from 14 on it stays at 15.
      const count = hasEffects() ? Math.min(15, 8 + Math.floor(combo / 2)) : 0
      for (let index = 0; index < count; index++) {
        // Speeds are pixels per call of `draw`: sideways from -6 to 6, vertically from -8 to 4, so
        // most sparks first fly upwards.
        sparks.push({ ...to, vx: (random() - 0.5) * 12, vy: (random() - 0.5) * 12 - 2, size: 3 + random() * 5, color, life: SPARK_LIFE })
      }
      return to
    },

    draw(seconds): boolean {
      const context = lasers.length || sparks.length ? canvas.begin() : null
      if (!context) {
        canvas.clear()
        return false
      }
      context.lineCap = 'round'
      lasers.forEach(laser => drawLaser(context, laser))
      if (hasEffects()) {
        for (const { x, y, size, color, life } of sparks) {
          context.fillStyle = `rgba(${color},${life / SPARK_LIFE})`
          context.beginPath()
          // An angle of 7 is more than a full turn of about 6.28, so the circle closes.
          context.arc(x, y, size, 0, 7)
          context.fill()
        }
      }
      // Each call moves a spark one step and adds 0.5 to its fall, while its life shrinks by the
      // time that passed. At 16 ms a call it is drawn 32 times.
      sparks.forEach(spark => Object.assign(spark, { x: spark.x + spark.vx, y: spark.y + spark.vy, vy: spark.vy + 0.5 }))
      const burning = ({ life }: { life: number }) => life > 0
      for (const light of [...lasers, ...sparks]) light.life -= seconds * 1000
      // Filtered right after ageing, so that no light with a negative life gets an opacity in the
      // next call.
      lasers = lasers.filter(burning)
      sparks = sparks.filter(burning)
      // Also true when the last light has just burnt out: one more call is needed to wipe the
      // canvas, and that one returns false.
      return true
    },

    clear(): void {
      lasers = []
      sparks = []
      canvas.clear()
      // Searches the page instead of the map, because fading balloons are no longer in the map.
      sky.querySelectorAll('.balloon').forEach(element => element.remove())
      elements.clear()
    },
  }
}
