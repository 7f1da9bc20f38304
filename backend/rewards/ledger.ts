import { type PointsTask, tasks } from './tasks.ts'

/** A task done. Its reward becomes usable points when the pupil claims it. */
interface Completion {
  id: number
  slug: string
  /** The reading or hand-in that has earned it. */
  work?: number
  at: number
  reward: number
  claimed: number
  /** A claim met the daily limit: what is left waits among the pending points. */
  held: boolean
}

/** What a pupil did, and when it was finished. */
export interface Work { id: number, at: number }

/** Only what was claimed for tasks counts against the day's limit: a prize or an invited friend is never cut short by it. */
type MovementKind = 'claim' | 'gift' | 'use' | 'exchange'

export interface Movement {
  id: number
  kind: MovementKind
  title: string
  at: number
  /** Below 0 for what was spent. */
  points: number
  /** The part of a claim that went to the pending points. */
  held: number
}

export interface PointsAccount {
  completions: Completion[]
  movements: Movement[]
  wish?: number
  /** Decorations for the avatar. */
  owned?: number[]
  /** Free goods, of which everybody gets one. */
  received?: number[]
}

const DAILY_LIMIT = 1000
const LIFETIME = 365 * 24 * 60 * 60 * 1000

export const emptyAccount = (): PointsAccount => ({ completions: [], movements: [] })

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
const DAY = 24 * 60 * 60 * 1000
// Dates are slow to make, and most movements lie far back.
const sameDay = (a: number, b: number) => Math.abs(a - b) < DAY && new Date(a).toDateString() === new Date(b).toDateString()
const leftOf = ({ reward, claimed }: Completion) => reward - claimed
const nextId = (rows: { id: number }[]) => (rows.at(-1)?.id ?? 0) + 1

/** Points are gone when the day begins that comes a year after them. */
export const expiryOf = (at: number) => at + LIFETIME
/** What came up to then has expired at this time. */
const expiredUntil = (now: number) => new Date(now - LIFETIME).setHours(23, 59, 59, 999)

/** Everything that came in, up to a time. */
export const earned = ({ movements }: PointsAccount, until = Infinity) =>
  sum(movements.filter(({ at }) => at <= until).map(({ points }) => Math.max(0, points)))

/** So many points have been spent or had expired when something was spent. The oldest go first. */
function spentFrom(account: PointsAccount): number {
  const spent = account.movements.filter(({ points }) => points < 0)
  return spent.reduce((gone, { points, at }) => Math.max(gone, earned(account, expiredUntil(at))) - points, 0)
}

export const usable = (account: PointsAccount, now: number): number =>
  earned(account) - Math.max(spentFrom(account), earned(account, expiredUntil(now)))

/** What is left of the points of one day. Ranks read a year of these for each pupil, so they are short. */
type DaysPoints = [at: number, left: number]

/** What most pages show of an account, which holds the movements of years. */
export interface Summary { days: DaysPoints[], pending: number, wish?: number }

function leftByDay(account: PointsAccount): DaysPoints[] {
  let gone = spentFrom(account)
  const days: DaysPoints[] = []
  for (const { points, at } of account.movements.filter(({ points }) => points > 0).sort((a, b) => a.at - b.at)) {
    const left = Math.max(0, points - gone)
    gone -= points - left
    const day = days.at(-1)
    if (day && sameDay(day[0], at)) day[1] += left
    else if (left) days.push([at, left])
  }
  return days
}

export const pending = ({ completions }: PointsAccount) => sum(completions.filter(({ held }) => held).map(leftOf))

export const summarise = (account: PointsAccount): Summary => ({ days: leftByDay(account), pending: pending(account), wish: account.wish })

export function usableIn({ days }: Summary, now: number): number {
  const expired = expiredUntil(now)
  return sum(days.map(([at, left]) => at > expired ? left : 0))
}

/** What may still be claimed today. */
export const allowance = ({ movements }: PointsAccount, now: number) =>
  Math.max(0, DAILY_LIMIT - sum(movements.filter(({ kind, at }) => kind === 'claim' && sameDay(at, now)).map(({ points }) => points)))

/** Records of the task for which nothing was credited yet, oldest first. */
export const unclaimed = ({ completions }: PointsAccount, slug: string) =>
  completions.filter(done => done.slug === slug && done.claimed === 0)

export const isDone = ({ completions }: PointsAccount, { slug, freq }: PointsTask, now: number) =>
  completions.some(done => done.slug === slug && (freq === 'once' || sameDay(done.at, now)))

/** Nothing when the task was done before. */
export function complete(account: PointsAccount, task: PointsTask, now: number): Completion | null {
  if (isDone(account, task, now)) return null
  const done = { id: nextId(account.completions), slug: task.slug, at: now, reward: task.reward, claimed: 0, held: false }
  account.completions.push(done)
  return done
}

/**
 * What was done earns a task's reward once, on its own day; whoever asks again hears of the same reward.
 * Nothing when that day has had the reward for something else.
 */
export function completeWith(account: PointsAccount, task: PointsTask, works: Work[]): Completion | null {
  const rewardOf = ({ id }: Work) => account.completions.find(({ work }) => work === id)
  for (const work of works.filter(work => !rewardOf(work)).reverse()) {
    const done = complete(account, task, work.at)
    if (done) return Object.assign(done, { work: work.id })
  }
  const newest = works.at(-1)
  return newest && rewardOf(newest) || null
}

/**
 * Credits one record, or all pending points, as far as the day allows. Nothing when there is no such record, or nothing left of it.
 * Capped is a claim that brings nothing because the day's limit was reached before.
 */
export function claim(account: PointsAccount, recordId: number | undefined, now: number): { gained: number, capped: boolean } | null {
  const isAll = recordId === undefined
  const wanted = account.completions.filter(done => leftOf(done) > 0 && (isAll ? done.held : done.id === recordId))
  if (!isAll && !wanted.length) return null
  const before = allowance(account, now)
  let left = before
  for (const done of wanted) {
    const points = Math.min(left, leftOf(done))
    done.claimed += points
    done.held = leftOf(done) > 0
    left -= points
    if (!points) continue
    const title = tasks.find(({ slug }) => slug === done.slug)?.name ?? done.slug
    account.movements.push({ id: nextId(account.movements), kind: 'claim', title, at: now, points, held: leftOf(done) })
  }
  return { gained: before - left, capped: wanted.length > 0 && before === 0 }
}

/** Points that no task earned, such as a prize. */
export function give(account: PointsAccount, points: number, now: number, title = '赠送'): void {
  account.movements.push({ id: nextId(account.movements), kind: 'gift', title, at: now, points, held: 0 })
}

/** False when the account doesn't hold as much. What is free is written down all the same. */
export function spend(account: PointsAccount, points: number, title: string, now: number, kind: 'use' | 'exchange' = 'use'): boolean {
  if (usable(account, now) < points) return false
  account.movements.push({ id: nextId(account.movements), kind, title, at: now, points: -points, held: 0 })
  return true
}
