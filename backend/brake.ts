import { Refusal } from './family.ts'
import type { World } from './world.ts'

interface Tries { failures: number, until: number }

const FREE = 5
const FIRST_PAUSE = 10_000
const LONGEST_PAUSE = 10 * 60_000
const FORGOTTEN_AFTER = 60 * 60_000

/** Slows down guessing: after some failures within an hour each further one costs a pause, twice as long as the one before. */
export class Brake {
  private worlds = new WeakMap<World, Map<number, Tries>>()

  /** Refuses while the account has to wait. */
  check(world: World, userid: number): void {
    const wait = (this.triesIn(world).get(userid)?.until ?? 0) - Date.now()
    if (wait > 0) throw new Refusal(429, `尝试次数太多了，请${Math.ceil(wait / 1000)}秒后再试`)
  }

  failed(world: World, userid: number): void {
    const tries = this.triesIn(world)
    for (const [other, { until }] of tries) if (until + FORGOTTEN_AFTER < Date.now()) tries.delete(other)
    const failures = (tries.get(userid)?.failures ?? 0) + 1
    const pause = failures < FREE ? 0 : Math.min(LONGEST_PAUSE, FIRST_PAUSE * 2 ** (failures - FREE))
    tries.set(userid, { failures, until: Date.now() + pause })
  }

  /** For a try that was counted before anybody knew whether it is right. */
  wasRight(world: World, userid: number): void {
    const tries = this.triesIn(world).get(userid)
    if (tries) Object.assign(tries, { failures: tries.failures - 1, until: 0 })
  }

  private triesIn(world: World): Map<number, Tries> {
    if (!this.worlds.has(world)) this.worlds.set(world, new Map())
    return this.worlds.get(world)!
  }
}
