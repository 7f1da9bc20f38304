/*
 * Draws one frame of a battle at a time from the state it is given, and changes nothing in it. The
 * ground has a canvas of its own and is painted anew only when the size changes, together with the
 * layout and the figures, which hold for one scale. Towers, monsters and marks go on the caller's
 * canvas, which is cleared for each frame. How far a mark has come follows from the battle's
 * steps, not from the clock.
 */
import { FieldCanvas } from '@/platform/canvas'
import type { Battle, Mark, Monster } from '../battle/battle'
import type { DefenseTower } from '../battle/defenseTower'
import { createFigures, type Figures } from './figures'
import { type Layout, layoutOf, paintGround } from './ground'

type Context = CanvasRenderingContext2D
interface Size { width: number, height: number }

const FULL_CIRCLE = 2 * Math.PI
/** Steps that a shot flies, and those in which something is seen. */
const FLIGHT = 7
/**
 * Falls and rings are gone at this age; a shot has its own end, 8 steps after its flight.
 */
const SEEN = 30
const SPARKS = 7
/** The muzzle stands so far above a tower's foot. */
const MUZZLE = 17

function ring(context: Context, x: number, y: number, radius: number, color: string, width: number, alpha: number): void {
  context.globalAlpha = alpha
  context.strokeStyle = color
  context.lineWidth = width
  context.beginPath()
  context.arc(x, y, radius, 0, FULL_CIRCLE)
  context.stroke()
  // Set back, or whatever is drawn next would be faded, too.
  context.globalAlpha = 1
}

function drawTower(context: Context, tower: DefenseTower, figures: Figures, { x, y, scale }: Layout): void {
  // Splash goes before word length: a splash tower gets the crowned figure, however long its words
  // are.
  const level = tower.splash ? 2 : tower.wordLen > 4 ? 1 : 0
  const body = figures.tower(tower.color, tower.glowColor, level)
  const barrel = figures.barrel(tower.color)
  const [left, foot] = [x(tower.x), y(tower.y) + 22 * scale]
  context.drawImage(body.picture, left - body.width / 2, foot - body.height, body.width, body.height)
  context.save()
  // The barrel turns 34 points above the foot, which is 12 above the tower's own point: the same
  // 12 by which drawShot lifts the start of a shot.
  context.translate(left, foot - (MUZZLE + 17) * scale)
  context.rotate(tower.angle)
  // Half its height in from the left lies the middle of the barrel's round end, so that it turns
  // there and not about its center.
  context.drawImage(barrel.picture, -barrel.height / 2, -barrel.height / 2, barrel.width, barrel.height)
  context.restore()
}

function drawHealth(context: Context, { hitPoints, fullHitPoints }: Monster, left: number, top: number, width: number, scale: number): void {
  if (hitPoints >= fullHitPoints) return
  context.fillStyle = 'rgb(40 30 50 / .5)'
  context.fillRect(left, top, width, 4 * scale)
  // Hit points below zero would give a negative width, and a bar that grows to the left.
  const share = Math.max(0, hitPoints / fullHitPoints)
  context.fillStyle = share > 0.4 ? '#35b24a' : '#e0483a'
  context.fillRect(left, top, width * share, 4 * scale)
}

function drawMonster(context: Context, monster: Monster, figures: Figures, { x, y, scale }: Layout): void {
  const { picture, width, height } = figures.monster(monster.kind.name)
  // The hop follows the way covered, so a monster that is held up stops hopping. On the ground it
  // is pressed to 93% of its height; at the top it has its full height and is 3 points up.
  const hop = Math.abs(Math.sin(monster.way / 7))
  const [left, foot] = [x(monster.x) - width / 2, y(monster.y) + 12 * scale]
  const stretched = height * (0.93 + 0.07 * hop)
  const top = foot - stretched - 3 * hop * scale
  context.drawImage(picture, left, top, width, stretched)
  drawHealth(context, monster, left, top - 5 * scale, width, scale)
}

function drawShot(context: Context, mark: Mark, age: number, { x, y, scale }: Layout): void {
  const [toX, toY] = [x(mark.toX), y(mark.toY) - 6 * scale]
  if (age > FLIGHT) {
    const after = (age - FLIGHT) / 8
    // At age 11 half of the 8 steps are over: the ring has 70% of its radius and half its
    // strength. Without a splash radius it grows to 8 points.
    if (after < 1) ring(context, toX, toY, (mark.splashRadius || 8) * scale * (0.4 + 0.6 * after), mark.color, 4 * scale * (1 - after) + 1, 1 - after)
    return
  }
  const [fromX, fromY] = [x(mark.x), y(mark.y) - 12 * scale]
  const way = age / FLIGHT
  context.fillStyle = '#fff'
  context.strokeStyle = mark.color
  context.lineWidth = 3 * scale
  context.beginPath()
  context.arc(fromX + (toX - fromX) * way, fromY + (toY - fromY) * way, (mark.splashRadius ? 6 : 4) * scale, 0, FULL_CIRCLE)
  context.stroke()
  context.fill()
}

function drawFall(context: Context, mark: Mark, progress: number, { x, y, scale }: Layout): void {
  context.globalAlpha = 1 - progress
  context.fillStyle = '#ffd666'
  for (let spark = 0; spark < SPARKS; spark++) {
    const direction = spark * FULL_CIRCLE / SPARKS
    // The root makes sparks start fast and slow down: after a quarter of the time they are
    // halfway, at 13 of 26 points.
    const distance = 26 * scale * Math.sqrt(progress)
    context.beginPath()
    context.arc(x(mark.x) + Math.cos(direction) * distance, y(mark.y) - 8 * scale + Math.sin(direction) * distance, 4 * scale * (1 - progress / 2), 0, FULL_CIRCLE)
    context.fill()
  }
  context.globalAlpha = 1
}

function drawMark(context: Context, mark: Mark, age: number, layout: Layout, effects: boolean): void {
  // Shots come before the test for effects, so they are seen even when effects are off.
  if (mark.kind === 'shot') return drawShot(context, mark, age, layout)
  const progress = age / SEEN
  if (!effects || progress >= 1) return
  if (mark.kind === 'fall') return drawFall(context, mark, progress, layout)
  const { x, y, scale } = layout
  const reach = mark.kind === 'bell' ? 110 : 38
  ring(context, x(mark.x), y(mark.y), reach * scale * (0.3 + 0.7 * progress), mark.color, 6 * scale * (1 - progress) + 1, 1 - progress)
}

/** Draws a battle on a canvas, above one of its own for what stands still. */
export function createBattlePainter(host: Element) {
  const ground = new FieldCanvas(host)
  let drawn: Size = { width: 0, height: 0 }
  let layout = layoutOf(drawn)
  let figures = createFigures(1)

  function measure({ width, height }: Size): void {
    // Runs for each frame, so an unchanged size must cost nothing here.
    if (width === drawn.width && height === drawn.height) return
    drawn = { width, height }
    layout = layoutOf(drawn)
    figures = createFigures(layout.scale)
    ground.fit(width, height)
    paintGround(ground.context, layout, drawn)
  }

  return {
    draw(context: Context, size: Size, battle: Battle, effects: boolean): void {
      measure(size)
      context.clearRect(0, 0, size.width, size.height)
      for (const tower of battle.towers) drawTower(context, tower, figures, layout)
      for (const monster of battle.monsters) drawMonster(context, monster, figures, layout)
      // Marks come last and lie over monsters and towers.
      for (const mark of battle.marks) drawMark(context, mark, battle.step - mark.step, layout, effects)
    },
    // The canvas that draw is given belongs to the caller and stays.
    dispose: () => ground.remove(),
  }
}
