/*
 * Turns a wish to move into one platform call and a promise of its outcome. `navigate` resolves
 * the address, asks the guard and picks the operation; `move` turns away a request equal to a
 * recent one and gives the rest to `serialize`, which starts them one after another. A key is
 * pending from the request until the platform answers; after a success it rests in `cooldowns`,
 * after a failure it is free at once. A failed platform call comes back as a status, whereas an
 * unknown move type throws.
 */
import * as pages from '@/platform/pages'
import type { MoveCallbacks, PageMove } from '@/platform/pages'
import { isTabPage } from './tabPages'
import { appendQuery, type QueryValues, resolveRoute } from './url'

export type { PageMove }

export interface NavigationOptions extends MoveCallbacks {
  url: string
  params?: QueryValues
}

export interface NavigationResult {
  status: 'success' | 'failed' | 'deduplicated'
  url: string
  error?: unknown
}

/**
 * Null lets the move pass; a result stops it and goes to the caller as it is.
 */
type NavigationGuard = (type: PageMove, url: string) => NavigationResult | null

/** The platform's page stack as the router needs it. */
export const RouterAdapter = {
  navigateTo: pages.navigateTo,
  redirectTo: pages.redirectTo,
  reLaunch: pages.reLaunch,
  switchTab: pages.switchTab,
  navigateBack: pages.navigateBack,
  // A function, so that each call sees the stack of that moment; the cooldown compares its top
  // page then with the pages open later.
  getPages: (): readonly unknown[] => pages.pageStack.value,
}

const MOVES: readonly string[] = ['navigateTo', 'redirectTo', 'reLaunch', 'switchTab'] satisfies PageMove[]
const HOME = '/pages/index/index'
const DEDUPE_WINDOW = 1200

interface RouterOptions {
  adapter?: typeof RouterAdapter
  dedupeWindowMs?: number
  now?: () => number
  schedule?: (task: () => void, delay: number) => void
}

/** Every move between screens: one at a time, each only once, and never by an exception. */
export class AppRouter {
  private pending = new Set<string>()
  /**
   * `until` is when the lock ends by the clock, `opened` the page on top when the move was done.
   */
  private cooldowns = new Map<string, { until: number, opened: unknown }>()
  private queue: (() => void)[] = []
  private routing = false
  private guard: NavigationGuard | null = null
  private adapter: typeof RouterAdapter
  private dedupeWindowMs: number
  private now: () => number
  private schedule: (task: () => void, delay: number) => void

  constructor(options: RouterOptions = {}) {
    this.adapter = options.adapter ?? RouterAdapter
    this.dedupeWindowMs = options.dedupeWindowMs ?? DEDUPE_WINDOW
    this.now = options.now ?? Date.now
    this.schedule = options.schedule ?? ((task, delay) => void setTimeout(task, delay))
  }

  setGuard(guard: NavigationGuard): void {
    this.guard = guard
  }

  /** `repeatable` moves are not swallowed after an equal one: the caller prevents doubles itself. */
  navigate(type: PageMove, options: NavigationOptions, { repeatable = false } = {}): Promise<NavigationResult> {
    if (!MOVES.includes(type)) throw new Error('未知的跳转类型')
    // The query is joined on before the path is resolved, so the guard, the tab check and the key
    // all see the final address.
    const url = resolveRoute(appendQuery(options.url, options.params))
    const refusal = this.guard?.(type, url)
    if (refusal) {
      // No key has been taken yet, so a refused move can be asked for again straight away.
      options.fail?.(refusal.error as never)
      options.complete?.(refusal.error as never)
      return Promise.resolve(refusal)
    }
    const operation = chooseOperation(type, url)
    // Built from the address without the operation: navigateTo and redirectTo to the same page
    // count as one wish.
    const key = `route:${url}`
    // Lifts the cooldown but not the pending mark, so an equal move still waiting or running goes
    // on blocking this one.
    if (repeatable) this.cooldowns.delete(key)
    return this.move(key, url, options, callbacks => this.adapter[operation]({ url, ...callbacks }))
  }

  back(delta: number = 1): Promise<NavigationResult> {
    if (this.adapter.getPages().length < 2) return this.navigate('switchTab', { url: HOME })
    // 2.9 gives 2 and -3 gives 1; 0 and NaN are falsy and fall back to 1.
    const steps = Math.max(1, Math.trunc(Number(delta)) || 1)
    const key = `navigateBack:${steps}`
    return this.move(key, `back:${steps}`, {}, callbacks => this.adapter.navigateBack({ delta: steps, ...callbacks })).then((result) => {
      // Another page stands there now, and whoever taps its arrow means it.
      if (result.status === 'success') this.unlock(key)
      return result
    })
  }

  /** Runs the task after every earlier one has settled. */
  serialize<T>(task: () => Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      const run = () => {
        this.routing = true
        const next = () => {
          // The next run sets `routing` again in the same synchronous step, so no task can slip in
          // between. An empty queue leaves it false.
          this.routing = false
          this.queue.shift()?.()
        }
        attempt(task).then((value) => {
          next()
          resolve(value)
        }, (error) => {
          next()
          reject(error)
        })
      }
      if (this.routing) this.queue.push(run)
      else run()
    })
  }

  private move(key: string, url: string, caller: MoveCallbacks, start: (callbacks: MoveCallbacks) => void): Promise<NavigationResult> {
    // The caller's callbacks stay silent here; the status is the one sign that nothing was
    // started.
    if (this.isLocked(key)) return Promise.resolve({ status: 'deduplicated', url })
    // Marked before the queue is joined, so an equal request is caught even while this one waits
    // its turn.
    this.pending.add(key)
    return this.serialize(() => new Promise<NavigationResult>((settle) => {
      let failed = false
      const fail = (error: unknown) => {
        failed = true
        // Unlocked before the caller hears of it, so its `fail` may ask for the same move again.
        this.unlock(key)
        try {
          caller.fail?.(error as never)
        }
        finally {
          // Settles even if the caller's `fail` throws; otherwise the queue would wait for this
          // move forever.
          settle({ status: 'failed', url, error })
        }
      }
      try {
        start({
          success: result => caller.success?.(result),
          fail,
          complete: (result) => {
            // `complete` also follows `fail`. The flag then prevents a cooldown, and the settle
            // below changes nothing, as a promise keeps its first outcome.
            if (!failed) this.startCooldown(key)
            settle({ status: 'success', url })
            caller.complete?.(result)
          },
        })
      }
      catch (error) {
        fail(error)
        caller.complete?.(error as never)
      }
    }))
  }

  private isLocked(key: string): boolean {
    if (this.pending.has(key)) return true
    const cooldown = this.cooldowns.get(key)
    if (!cooldown) return false
    // Whoever has left the page meanwhile and asks for it again means it.
    if (cooldown.until > this.now() && this.adapter.getPages().includes(cooldown.opened)) return true
    this.cooldowns.delete(key)
    return false
  }

  private startCooldown(key: string): void {
    this.pending.delete(key)
    // Finished at 0 with the default window, the key is locked until 1200 as long as the page now
    // on top stays in the stack.
    this.cooldowns.set(key, { until: this.now() + this.dedupeWindowMs, opened: this.adapter.getPages().at(-1) })
    this.schedule(() => {
      // An older timer must not end a newer cooldown.
      if ((this.cooldowns.get(key)?.until ?? Infinity) <= this.now()) this.cooldowns.delete(key)
    }, this.dedupeWindowMs)
  }

  private unlock(key: string): void {
    this.pending.delete(key)
    this.cooldowns.delete(key)
  }
}

/** A task that throws at once fails like one that fails later. */
const attempt = async <T>(task: () => Promise<T>): Promise<T> => task()

/** Tab pages can't be pushed, and a tab switch can't carry a query. */
function chooseOperation(type: PageMove, url: string): PageMove {
  if (!isTabPage(url)) return type === 'switchTab' ? 'navigateTo' : type
  // So navigateTo to /pages/user/index becomes switchTab, but with ?a=1 it becomes reLaunch.
  // redirectTo gives up the current page, hence reLaunch as well.
  return type === 'reLaunch' || type === 'redirectTo' || url.includes('?') ? 'reLaunch' : 'switchTab'
}

/**
 * Shared by the whole app: the queue and the locks work only among moves that go through the same
 * instance.
 */
export const appRouter = new AppRouter()

export const navigate = (type: PageMove, options: NavigationOptions) => appRouter.navigate(type, options)
export const goBack = (delta?: number) => appRouter.back(delta)
