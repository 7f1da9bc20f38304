import { dayOf } from '../accounts.ts'
import { defineFamily, type Params } from '../family.ts'
import { madeAt } from '../repeats.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

export type Counters = Record<string, number>

/** Counts of what a pupil did, by day. */
const statistics = defineCollection<Record<string, Counters>>('statistics')
export const statisticsOf = (world: World, userid: number) => statistics(world).get(userid) ?? {}

/** The app knows ten. */
const MOST_COUNTERS = 30

export function count(world: World, userid: number, params: Params, at = Date.now()): void {
  const days = statisticsOf(world, userid)
  const counters = (days[dayOf(at)] ??= {})
  for (const [name, value] of Object.entries(params)) {
    if (!/^\w{1,40}_(?:count|duration)$/.test(name) || !(Number(value) > 0)) continue
    if (name in counters || Object.keys(counters).length < MOST_COUNTERS) counters[name] = (counters[name] ?? 0) + Number(value)
  }
  statistics(world).put(userid, days)
}

export const family = defineFamily({
  signedIn: {
    '/api/product/yw/enter': () => null,
    '/api/product/user/statistic': ({ user, params, world }) => count(world, user.userid, params, madeAt(params)),
  },
})
