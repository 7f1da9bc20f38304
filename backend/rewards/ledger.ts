import { type PointsTask, tasks } from './tasks.ts'

/** A task done. Its reward becomes usable points when the pupil claims it. */
interface Completion {
  id: number
  slug: string
  at: number
  reward: number
  claimed: number
  /** A claim met the daily limit: what is left waits among the pending points. */
  held: boolean
}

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

export const emptyAccount = (): PointsAccount => ({ completions: [], movements: [] })

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
const sameDay = (a: number, b: number) => new Date(a).toDateString() === new Date(b).toDateString()
const leftOf = ({ reward, claimed }: Completion) => reward - claimed
const nextId = (rows: { id: number }[]) => (rows.at(-1)?.id ?? 0) + 1

export const usable = ({ movements }: PointsAccount) => sum(movements.map(({ points }) => points))
export const earned = ({ movements }: PointsAccount) => sum(movements.map(({ points }) => Math.max(0, points)))
export const pending = ({ completions }: PointsAccount) => sum(completions.filter(({ held }) => held).map(leftOf))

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
  if (usable(account) < points) return false
  account.movements.push({ id: nextId(account.movements), kind, title, at: now, points: -points, held: 0 })
  return true
}
