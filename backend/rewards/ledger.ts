import { LONGEST_AWAY } from '../workDates.ts'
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

/** What a pupil did, when it was finished, and what was recorded of it. */
export interface Work { id: number, at: number, sounds(): string[] }

/** Only what was claimed for tasks counts against the day's limit: a prize or an invited friend is never cut short by it. */
type MovementKind = 'claim' | 'gift' | 'use' | 'exchange'

export interface Movement {
  kind: MovementKind
  title: string
  at: number
  /** Below 0 for what was spent. */
  points: number
  /** The part of a claim that went to the pending points. */
  held: number
}

/** What belongs to one day. */
type DaysPoints = [at: number, points: number]

/** It stays small, however long a pupil has been there: it is read by most calls, and written with every change. */
export interface PointsAccount {
  /** What is left of the points of each day, the oldest first. */
  days: DaysPoints[]
  /** Everything that ever came in. */
  earned: number
  /** Of the last day on which something was claimed for tasks. */
  claimed?: DaysPoints
  completions: Completion[]
  /** Those that aren't in the pupil's records yet. */
  movements: Movement[]
  wish?: number
  /** Decorations for the avatar. */
  owned?: number[]
  /** Free goods, of which everybody gets one. */
  received?: number[]
}

const DAILY_LIMIT = 1000
const DAY = 24 * 60 * 60 * 1000
const LIFETIME = 365 * DAY
/** Work may arrive two months late, and be done a day before its points are asked for. Another device may have had the reward of that day. */
const MAY_BE_ASKED_FOR = LONGEST_AWAY + 2 * DAY

export const emptyAccount = (): PointsAccount => ({ days: [], earned: 0, completions: [], movements: [] })

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
const sameDay = (a: number, b: number) => Math.abs(a - b) < DAY && new Date(a).toDateString() === new Date(b).toDateString()
const leftOf = ({ reward, claimed }: Completion) => reward - claimed

/** Points are gone when the day begins that comes a year after them. */
export const expiryOf = (at: number) => at + LIFETIME

function unexpired({ days }: PointsAccount, now: number): DaysPoints[] {
  const expired = new Date(now - LIFETIME).setHours(23, 59, 59, 999)
  return days.filter(([at]) => at > expired)
}

export const usable = (account: PointsAccount, now: number): number => sum(unexpired(account, now).map(([, points]) => points))

/** When the oldest points expire; never if there are none. */
export const nextExpiry = (account: PointsAccount, now: number): number | undefined => {
  const [oldest] = unexpired(account, now)
  return oldest && new Date(oldest[0]).setHours(0, 0, 0, 0) + LIFETIME
}

/** What was spent is taken from the oldest points. */
export function book(account: PointsAccount, movement: Movement): void {
  const { kind, at, points } = movement
  account.movements.push(movement)
  if (kind === 'claim') account.claimed = [at, points + claimedOn(account, at)]
  const days = unexpired(account, at)
  const today = days.at(-1)
  if (points > 0) {
    account.earned += points
    if (today && sameDay(today[0], at)) today[1] += points
    else days.push([at, points])
  }
  let due = Math.max(0, -points)
  for (const day of days) {
    const paid = Math.min(due, day[1])
    day[1] -= paid
    due -= paid
  }
  account.days = days.filter(([, left]) => left)
}

export const pending = ({ completions }: PointsAccount) => sum(completions.filter(({ held }) => held).map(leftOf))

const claimedOn = ({ claimed }: PointsAccount, now: number) => claimed && sameDay(claimed[0], now) ? claimed[1] : 0

/** What may still be claimed today. */
export const allowance = (account: PointsAccount, now: number) => Math.max(0, DAILY_LIMIT - claimedOn(account, now))

/** Records of the task for which nothing was credited yet, oldest first. */
export const unclaimed = ({ completions }: PointsAccount, slug: string) =>
  completions.filter(done => done.slug === slug && done.claimed === 0)

export const isDone = ({ completions }: PointsAccount, { slug, freq }: PointsTask, now: number) =>
  completions.some(done => done.slug === slug && (freq === 'once' || sameDay(done.at, now)))

/** Nothing when the task was done before. */
export function complete(account: PointsAccount, task: PointsTask, now: number): Completion | null {
  if (isDone(account, task, now)) return null
  const done = { id: (account.completions.at(-1)?.id ?? 0) + 1, slug: task.slug, at: now, reward: task.reward, claimed: 0, held: false }
  account.completions.push(done)
  return done
}

/** The last one stays in any case, as ids go on from it. */
export function forgetOldCompletions(account: PointsAccount, now: number): void {
  const isNeeded = (done: Completion) =>
    leftOf(done) > 0 || done.at > now - MAY_BE_ASKED_FOR || tasks.find(({ slug }) => slug === done.slug)?.freq === 'once'
  account.completions = account.completions.filter((done, place, { length }) => place === length - 1 || isNeeded(done))
}

/**
 * What was done earns a task's reward once, on its own day; whoever asks again hears of the same reward.
 * Nothing when that day has had the reward for something else, or if the work turns out not to be new.
 */
export function completeWith(account: PointsAccount, task: PointsTask, works: Work[], isNew: (work: Work) => boolean): Completion | null {
  const rewardOf = ({ id }: Work) => account.completions.find(({ work }) => work === id)
  const earner = [...works].reverse().find(work => !rewardOf(work) && !isDone(account, task, work.at) && isNew(work))
  if (earner) return Object.assign(complete(account, task, earner.at)!, { work: earner.id })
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
    book(account, { kind: 'claim', title, at: now, points, held: leftOf(done) })
  }
  return { gained: before - left, capped: wanted.length > 0 && before === 0 }
}

/** Points that no task earned, such as a prize. */
export function give(account: PointsAccount, points: number, now: number, title = '赠送'): void {
  book(account, { kind: 'gift', title, at: now, points, held: 0 })
}

/** False when the account doesn't hold as much. What is free is written down all the same. */
export function spend(account: PointsAccount, points: number, title: string, now: number, kind: 'use' | 'exchange' = 'use'): boolean {
  if (usable(account, now) < points) return false
  book(account, { kind, title, at: now, points: -points, held: 0 })
  return true
}
