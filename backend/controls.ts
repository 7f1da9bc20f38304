import type { Params } from './family.ts'

/** A call that arrived, without its signature and token. The code is 0 when the connection was dropped. */
export interface SeenCall { path: string, params: Params, headers: Record<string, unknown>, userid: number | null, code: number, at: number }

type Outcome = { kind: 'answer', code: number, msg: string, data: unknown } | { kind: 'drop' | 'lose' } | { kind: 'delay', ms: number }
interface Planned { outcome: Outcome, times: number }

const REMEMBERED = 1000

/** Lets tests choose how the next calls end, and read which calls arrived. */
export class Controls {
  private planned = new Map<string, Planned[]>()
  private seen: SeenCall[] = []
  private lists = new Map<string, unknown[]>()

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

  /** What a family's own controls have set or gathered. */
  list<T>(name: string): T[] {
    if (!this.lists.has(name)) this.lists.set(name, [])
    return this.lists.get(name) as T[]
  }

  reset(): void {
    this.planned.clear()
    this.lists.clear()
    this.seen = []
  }
}
