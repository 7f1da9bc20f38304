/*
 * Simulates the battle in steps of a sixtieth of a second, with no timer of its own: `tick` moves
 * it on, and `spelled` brings in a right word between two ticks. A single countdown, `wait`,
 * serves both the pause before a wave and the gap between its monsters. Monsters are moved along a
 * precomputed table of points, and their distance walked decides where they stand, whether they
 * have arrived and how tough the next wave becomes. Chance comes in through `random` alone, so the
 * same rolls and calls give the same battle.
 */
import { DefenseTower, type TowerTarget } from './defenseTower'
import { AHEAD, BELL, CROWD, type DefenseDifficulty, FIRST_WAVE, GOLD, HURRY, LIVES, MERCY, type MonsterKind, PATH, PAUSE, PUSH, STEPS, TOUGHEST, TOWER_PLACES, TOWER_SCALE, VARIETY, VOLLEY, WAVES } from './rules'

/**
 * `way` is the leading value; `x` and `y` are looked up from it by `place` and have to be renewed
 * whenever it changes.
 */
export interface Monster extends TowerTarget {
  id: number
  kind: MonsterKind
  hitPoints: number
  fullHitPoints: number
  speed: number
  /** Points of its way that lie behind it. */
  way: number
}

const LETTER_POINTS = 10
const START = { x: PATH[0][0], y: PATH[0][1] }

const distance = (a: { x: number, y: number }, b: { x: number, y: number }) => Math.hypot(a.x - b.x, a.y - b.y)
/**
 * Needs at least one place, as `reduce` has no starting value. On a tie the earlier one stays.
 */
const nearestTo = <Place extends { x: number, y: number }>(places: readonly Place[], aim: { x: number, y: number }) =>
  places.reduce((a, b) => distance(b, aim) < distance(a, aim) ? b : a)

/** Where a monster stands after each point of its way. */
const WAY = PATH.slice(1).flatMap(([x, y], index) => {
  const [fromX, fromY] = PATH[index]!
  // Each leg runs straight across or straight down, so one of the two differences is 0 and the sum
  // is its length. The first leg gives 160 entries, from (0, 55) to (159, 55); the corner opens
  // the next leg.
  const length = Math.abs(x - fromX) + Math.abs(y - fromY)
  return Array.from({ length }, (_, point) => ({ x: fromX + (x - fromX) * point / length, y: fromY + (y - fromY) * point / length }))
})

/** Monsters walk to the school, and towers that grow from spelled words stop them. Knows neither pictures nor questions. */
export class Battle {
  step = 0
  /** 0 until the first one comes. */
  wave = 0
  lives = LIVES
  score = 0
  monsters: Monster[] = []
  towers: DefenseTower<Monster>[] = []

  private queue: MonsterKind[] = []
  private sent = 0
  /** Steps until the next monster, or the next wave. */
  private wait = FIRST_WAVE * STEPS
  /**
   * True from the beginning, so the first wave comes after `FIRST_WAVE` and not after the longer
   * pause.
   */
  private isPausing = true
  private hitPoints = 0
  /**
   * Carried from wave to wave and multiplied each time, so one early victory is felt in later
   * waves too.
   */
  private toughness = 1
  /** Share of the way that somebody of this wave has managed. */
  private farthest = 0
  private livesBefore = LIVES

  constructor(private level: DefenseDifficulty, private random: () => number = Math.random) {}

  get lost(): boolean {
    return this.lives <= 0
  }

  /**
   * Between two waves the field and the queue are empty as well, so the wave count has to be
   * checked too.
   */
  get won(): boolean {
    return !this.lost && this.wave === WAVES.length && !this.queue.length && !this.monsters.length
  }

  /** 0 while a wave is there. */
  get secondsToWave(): number {
    return this.isPausing ? Math.max(0, Math.ceil(this.wait / STEPS)) : 0
  }

  /**
   * The order matters: a new monster walks in the step it is sent, towers aim at where monsters
   * stand after walking, and the fallen and arrived are removed last, when no loop needs them any
   * more.
   */
  tick(): void {
    this.step++
    this.wait--
    if (this.queue.length) this.sendMonster()
    else if (!this.monsters.length) this.prepareWave()
    for (const monster of this.monsters) this.walk(monster)
    for (const tower of this.towers) {
      const hasTarget = !!tower.findTarget(this.monsters)
      // The cooldown also falls without a target, so a tower that has waited long enough fires as
      // soon as somebody comes into range.
      if (--tower.fireCooldown > 0 || !hasTarget) continue
      tower.fireCooldown = tower.fireRate
      this.shoot(tower)
    }
    if (this.monsters.some(({ alive, reached }) => !alive || reached)) this.monsters = this.monsters.filter(({ alive, reached }) => alive && !reached)
  }

  /** A right word builds a tower, or feeds one when no place is left. Then all towers fire, and the boss staggers. Tells what it did. */
  spelled(letters: number): 'built' | 'fed' | 'fired' {
    this.score += LETTER_POINTS * letters
    // The 0 also serves an empty field, where `Math.max` alone would give -Infinity; the aim is
    // then point 600 of the way.
    const foremost = Math.max(0, ...this.monsters.map(({ way }) => way))
    const gain = this.build(letters, WAY[Math.min(Math.floor(foremost) + AHEAD, WAY.length - 1)]!)
    for (let shot = 0; shot < VOLLEY; shot++) {
      // The target is sought anew for each shot, because the one before may have felled it.
      // Cooldowns stay untouched, so the volley comes on top of the regular fire.
      for (const tower of this.towers) if (tower.findTarget(this.monsters)) this.shoot(tower)
    }
    for (const monster of this.monsters) if (monster.kind.name === 'boss' && monster.way > PUSH.from) this.throwBack(monster, PUSH.points)
    // Takes off 3 seconds but stops at 2, and never lengthens a shorter wait: 600 steps become
    // 420, 240, then 120, while 100 stay 100.
    if (this.isPausing) this.wait = Math.max(this.wait - PAUSE.shorter * STEPS, Math.min(this.wait, PAUSE.least * STEPS))
    return gain
  }

  private build(letters: number, aim: { x: number, y: number }): 'built' | 'fed' | 'fired' {
    // A place is recognised by `x` alone, which works as long as no two places share one.
    const free = TOWER_PLACES.filter(({ x }) => !this.towers.some(tower => tower.x === x))
    const growing = this.towers.filter(({ wordLen }) => wordLen < GOLD)
    if (!free.length && !growing.length) return 'fired'
    const old = free.length ? undefined : nearestTo(growing, aim)
    const { x, y } = old ?? nearestTo(free, aim)
    // Class and range are fixed when a tower is made, so feeding replaces it: 4 letters fed with 3
    // give a new golden tower of 7 at the same place, with the old id and angle.
    const tower = new DefenseTower<Monster>(x, y, (old?.wordLen ?? 0) + letters, TOWER_SCALE)
    tower.id = old?.id ?? this.towers.length + 1
    tower.angle = old?.angle ?? -Math.PI / 2
    this.towers = [...this.towers.filter(other => other !== old), tower]
    return old ? 'fed' : 'built'
  }

  private prepareWave(): void {
    if (!this.isPausing) {
      this.isPausing = true
      this.wait = PAUSE.seconds * STEPS
    }
    if (this.wait > 0 || this.wave === WAVES.length) return
    // Has to come before `farthest` and `livesBefore` are reset below, since both still describe
    // the wave just fought.
    if (this.wave) this.toughness = this.nextToughness()
    const { monsters, hitPoints } = WAVES[this.wave++]!
    this.isPausing = false
    this.farthest = 0
    this.livesBefore = this.lives
    // From 0 to 1. With four of eight towers golden and a match of 0.5, hit points are multiplied
    // by 1.25.
    const golden = this.towers.filter(({ splash }) => splash).length / TOWER_PLACES.length
    this.hitPoints = hitPoints * this.level.strength * this.toughness * (1 + this.level.match * golden)
    // A copy, because `sendMonster` empties the queue and `WAVES` is shared by all battles.
    this.queue = [...monsters]
  }

  /** Waves follow the pupil: the earlier the last one fell, the tougher the next. Lost lives make it softer. */
  private nextToughness(): number {
    const lost = this.livesBefore - this.lives
    // One lost life gives 0.85, three give 0.7 instead of 0.55. Without a loss, a wave stopped
    // halfway at growth 0.8 gives 1.4.
    const change = lost ? Math.max(MERCY.least, 1 - MERCY.perLife * lost) : 1 + this.level.growth * (1 - this.farthest)
    return Math.min(TOUGHEST, this.toughness * change)
  }

  private sendMonster(): void {
    // Whoever spells well isn't left without anybody to fight.
    if (!this.monsters.length) this.wait = Math.min(this.wait, HURRY * STEPS)
    // While the field is full `wait` goes on falling, so the next monster follows as soon as there
    // is room.
    if (this.wait > 0 || this.monsters.length >= CROWD) return
    const kind = this.queue.shift()!
    const hitPoints = this.hitPoints * kind.strength * this.varied(kind.variety)
    this.monsters.push({
      id: ++this.sent, kind, hitPoints, fullHitPoints: hitPoints, speed: kind.speed * this.varied(kind.variety / 3), way: 0, alive: true, reached: false, ...START,
    })
    this.wait = WAVES[this.wave - 1]!.gap * this.varied(VARIETY) * STEPS
  }

  private varied(share: number): number {
    // A share of 0.5 gives a factor from 0.5 up to 1.5; a share of 0 gives exactly 1, though it
    // still uses up a roll.
    return 1 + share * (2 * this.random() - 1)
  }

  private walk(monster: Monster): void {
    monster.way += monster.speed / STEPS
    monster.reached = monster.way >= WAY.length
    this.farthest = Math.max(this.farthest, monster.way / WAY.length)
    this.place(monster)
    if (!monster.reached) return
    this.lives = Math.max(0, this.lives - monster.kind.lives)
    for (const other of this.monsters) if (!other.reached) this.throwBack(other, BELL)
  }

  private throwBack(monster: Monster, points: number): void {
    monster.way = Math.max(0, monster.way - points)
    this.place(monster)
  }

  private place(monster: Monster): void {
    // `way` has fractions and may run past the end on arrival, so it is rounded down and held at
    // the last entry.
    const { x, y } = WAY[Math.min(Math.floor(monster.way), WAY.length - 1)]!
    monster.x = x
    monster.y = y
  }

  private shoot(tower: DefenseTower<Monster>): void {
    const target = tower.target!
    // Copied, because the monster walks on while the mark of the shot stays.
    tower.shot = { x: target.x, y: target.y }
    if (!tower.splash) return this.hurt(target, tower.damage)
    // The target is at distance 0 from itself, so it is hurt by this loop too.
    for (const monster of this.monsters) if (distance(monster, target) <= tower.splashRadius) this.hurt(monster, tower.damage)
  }

  private hurt(monster: Monster, damage: number): void {
    // The fallen stay in the list until the end of a tick; without this check a further hit would
    // count their points twice.
    if (!monster.alive || monster.reached) return
    monster.hitPoints -= damage
    if (monster.hitPoints > 0) return
    monster.alive = false
    this.score += Math.round(monster.fullHitPoints)
  }
}
