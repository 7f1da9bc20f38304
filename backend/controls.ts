import type { Params } from './family.ts'

export interface SeenCall { path: string, params: Params, userid: number | null, code: number, at: number }

type Outcome = { kind: 'answer', code: number, msg: string, data: unknown } | { kind: 'drop' } | { kind: 'delay', ms: number }
interface Planned { outcome: Outcome, times: number }

const REMEMBERED = 1000

/** Lets tests choose how the next calls end, and read which calls arrived. */
export class Controls {
  private planned = new Map<string, Planned[]>()
  private seen: SeenCall[] = []

  plan(path: string, outcome: Outcome, times = 1): void {
    this.planned.set(path, [...this.planned.get(path) ?? [], { outcome, times }])
  }

  next(path: string): Outcome | null {
    const [first, ...rest] = this.planned.get(path) ?? []
    if (!first) return null
    first.times--
    if (first.times <= 0) this.planned.set(path, rest)
    return first.outcome
  }

  record(call: SeenCall): void {
    this.seen = [...this.seen, call].slice(-REMEMBERED)
  }

  calls(path?: string): SeenCall[] {
    return this.seen.filter(call => !path || call.path === path)
  }

  reset(): void {
    this.planned.clear()
    this.seen = []
  }
}
