/** A monster as a tower sees it. */
export interface TowerTarget {
  x: number
  y: number
  alive: boolean
  /** It has arrived at the school. */
  reached: boolean
}

/** Up to 4, up to 6, and more letters. */
const CLASSES = [
  { damage: 1.5, fireRate: 45, color: '#7EC8E3', glowColor: '#B8E8FF' },
  { damage: 3, fireRate: 55, color: '#FFB7C5', glowColor: '#FFD6E0' },
  { damage: 5, fireRate: 70, color: '#FFD166', glowColor: '#FFE699' },
] as const
const classOf = (letters: number) => letters <= 4 ? 0 : letters <= 6 ? 1 : 2

/** Shoots what walks by. The more letters have gone into it, the stronger it is. */
export class DefenseTower<Target extends TowerTarget = TowerTarget> {
  id = 0
  readonly range: number
  readonly damage: number
  /** Steps between two shots. */
  readonly fireRate: number
  fireCooldown = 0
  /** Towards the target, in radians. */
  angle = 0
  readonly splashRadius: number
  /** Its shots also hurt those who walk beside the target. */
  readonly splash: boolean
  readonly color: string
  readonly glowColor: string
  target?: Target
  /** Where the last shot fell. */
  shot?: { x: number, y: number }

  constructor(readonly x: number, readonly y: number, readonly wordLen: number, scale: number) {
    const { damage, fireRate, color, glowColor } = CLASSES[classOf(wordLen)]
    this.range = (80 + 12 * wordLen) * scale * 2
    this.damage = damage
    this.fireRate = fireRate
    this.splashRadius = 35 * scale
    this.splash = wordLen >= 7
    this.color = color
    this.glowColor = glowColor
  }

  /** The nearest monster in range, at which it then aims. */
  findTarget(monsters: readonly Target[]): Target | undefined {
    this.target = undefined
    let nearest = this.range
    for (const monster of monsters) {
      if (!monster.alive || monster.reached) continue
      const distance = Math.hypot(monster.x - this.x, monster.y - this.y)
      if (distance >= nearest) continue
      nearest = distance
      this.target = monster
    }
    if (this.target) this.angle = Math.atan2(this.target.y - this.y, this.target.x - this.x)
    return this.target
  }
}
