import { dayOf } from '../accounts.ts'
import { defineFamily, type Params } from '../family.ts'
import { madeAt } from '../workDates.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

export type Counters = Record<string, number>

/** Counts of what a pupil did, by day. */
const statistics = defineCollection<Record<string, Counters>>('statistics', [], { mayMissRows: true })
const countedFor = (world: World, userid: number) => statistics(world).get(userid) ?? {}

/** Milliseconds: while the page was in view, or of the texts that were heard to their end. */
export const timeHeard = ({ heard_duration = 0, listen_textbook_duration = 0 }: Counters): number => Math.max(heard_duration, listen_textbook_duration)

/** The app tells how long it was in view only when it is put away. What was practised since then is known before. */
const timeIn = (day: Counters): number => Math.max(day.online_duration ?? 0, (day.practice_duration ?? 0) + timeHeard(day))

export const statisticsOf = (world: World, userid: number): Record<string, Counters> =>
  Object.fromEntries(Object.entries(countedFor(world, userid)).map(([day, counters]) => [day, { ...counters, online_duration: timeIn(counters) }]))

/** The app knows ten. */
const MOST_COUNTERS = 30
const DAY = 24 * 60 * 60 * 1000

/** Of a time that has just ended: how much of it lies on this day, and how much on the one before. Nobody is there for longer. */
function byDay(duration: number, at: number): [today: number, yesterday: number] {
  const today = Math.min(duration, at - new Date(at).setHours(0, 0, 0, 0))
  return [today, Math.min(duration - today, DAY)]
}

export function count(world: World, userid: number, params: Params, at = Date.now()): void {
  const days = countedFor(world, userid)
  const add = (day: string, name: string, value: number) => {
    if (!(value > 0)) return
    const counters = (days[day] ??= {})
    if (name in counters || Object.keys(counters).length < MOST_COUNTERS) counters[name] = (counters[name] ?? 0) + value
  }
  for (const [name, told] of Object.entries(params)) {
    const [, unit] = /^\w{1,40}_(count|duration)$/.exec(name) ?? []
    if (!unit) continue
    const [today, yesterday] = unit === 'duration' ? byDay(Number(told), at) : [Number(told), 0]
    add(dayOf(at), name, today)
    add(dayOf(at - DAY), name, yesterday)
  }
  statistics(world).put(userid, days)
}

/** Whoever heard a text to its end listened for a minute at least, though the app may not have come to tell how long. */
export const LEAST_HEARD = 60_000
/** A short poem goes round and round, and its rounds arrive in any order: of this minute only that is counted which none of the others covers, whose ends are given. */
export function countListening(world: World, userid: number, at: number, others: number[]): void {
  const from = Math.max(at - LEAST_HEARD, ...others.filter(end => end <= at))
  const to = Math.min(at, ...others.filter(end => end > at).map(end => end - LEAST_HEARD))
  count(world, userid, { heard_duration: to - from }, to)
}

/** Counts the seconds that a practice took. */
export const countPractice = (world: World, userid: number, seconds: number, at: number) => count(world, userid, { practice_duration: 1000 * seconds }, at)

export const family = defineFamily({
  signedIn: {
    '/api/product/yw/enter': () => null,
    '/api/product/user/statistic': ({ user, params, world }) => count(world, user.userid, params, madeAt(params)),
  },
})
