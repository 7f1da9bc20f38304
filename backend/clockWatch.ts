import type { Account } from './accounts.ts'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** Phones set their clocks by the network; what is less may be a slow line. */
const FAR_OFF = 5 * MINUTE

/** So many pupils say more than one family's tablet. */
const ENOUGH = 5
const MOST = 100

/**
 * Tells whoever runs the server, once a day, that its clock is wrong: most devices agree on another time.
 * Nobody else would notice, but deadlines close too early, and evening work stands on the next day.
 */
export function createClockWatch(tell: (line: string) => void = line => console.error(line)) {
  /** How far the clocks of the last pupils are ahead of this one. */
  const ahead = new Map<Account['userid'], number>()
  let toldAt = -Infinity

  return function compare({ userid }: Account, timestamp: number): void {
    if (Number.isNaN(timestamp) || Date.now() - toldAt < DAY) return
    ahead.delete(userid)
    ahead.set(userid, 1000 * timestamp - Date.now())
    if (ahead.size > MOST) ahead.delete(ahead.keys().next().value!)
    if (ahead.size < ENOUGH) return

    const sorted = [...ahead.values()].sort((a, b) => a - b)
    const middle = sorted[sorted.length >> 1]!
    const agreeing = sorted.filter(each => Math.abs(each - middle) < FAR_OFF)
    if (Math.abs(middle) < FAR_OFF || 2 * agreeing.length <= sorted.length) return
    toldAt = Date.now()
    // By a clock that was put right since, all of them would be wrong.
    ahead.clear()
    tell(`The clock of this machine is wrong: most devices say it is ${new Date(Date.now() + middle).toLocaleString('sv')}. Set it by a time server, or deadlines and days are wrong.`)
  }
}
