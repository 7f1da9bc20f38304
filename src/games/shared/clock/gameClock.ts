interface Timer {
  callback: () => void
  delay: number
  repeats: boolean
  /** In game time. */
  due: number
}

/** What is due within a frame runs with that frame, so that motion is even. */
const FRAME = 20
/** Frames don't come to the microsecond. Without this a timer of 60 a second would miss every other frame. */
const EARLY = 2
/** After a stutter a timer makes up for so many of its beats; more at once would only make the next stutter. */
const MADE_UP_FOR = 3

/**
 * Runs a game's timers. Its time stands still while it is held, so that a pause costs nothing and is followed by no burst.
 * Ids begin at 1: callers keep 0 for "no timer".
 */
export class GameClock {
  private timers = new Map<number | string, Timer>()
  private lastId = 0
  private held = false
  private disposed = false
  /** Game time at the moment `since`, which is in the device's time. */
  private elapsed = 0
  private since = performance.now()
  private cancelWake = () => {}

  /** Milliseconds of game time; only differences mean something. */
  now(): number {
    return this.held ? this.elapsed : this.elapsed + performance.now() - this.since
  }

  add(callback: () => void, delay: number, repeats = false): number {
    if (this.disposed) return 0
    this.timers.set(++this.lastId, { callback, delay, repeats, due: this.now() + delay })
    this.plan()
    return this.lastId
  }

  /** For what happens once at a time: a timer takes the place of the one before it that has the same name. */
  replace(name: string, callback: () => void, delay: number): void {
    if (this.disposed) return
    this.timers.delete(name)
    this.timers.set(name, { callback, delay, repeats: false, due: this.now() + delay })
    this.plan()
  }

  clear(id: number | string): void {
    this.timers.delete(id)
  }

  clearAll(): void {
    this.timers.clear()
    this.cancelWake()
  }

  hold(held: boolean): void {
    if (held === this.held || this.disposed) return
    this.elapsed = this.now()
    this.since = performance.now()
    this.held = held
    this.plan()
  }

  dispose(): void {
    this.hold(true)
    this.disposed = true
    this.clearAll()
  }

  private plan(): void {
    this.cancelWake()
    if (this.held || !this.timers.size) return
    let next = Infinity
    for (const { due } of this.timers.values()) next = Math.min(next, due)
    const wait = next - this.now()
    if (wait < FRAME) {
      const frame = requestAnimationFrame(() => this.run())
      this.cancelWake = () => cancelAnimationFrame(frame)
    }
    else {
      const timeout = setTimeout(() => this.run(), wait)
      this.cancelWake = () => clearTimeout(timeout)
    }
  }

  private run(): void {
    const now = this.now() + EARLY
    const due = [...this.timers].filter(([, timer]) => timer.due <= now).sort(([, one], [, other]) => one.due - other.due)
    for (const [id, timer] of due) this.ring(id, timer, now)
    this.plan()
  }

  /** Any callback may clear timers or hold the clock. */
  private ring(id: number | string, timer: Timer, now: number): void {
    const isDue = () => this.timers.get(id) === timer && !this.held && timer.due <= now
    if (!timer.repeats) {
      if (!isDue()) return
      this.timers.delete(id)
      return timer.callback()
    }
    for (let beats = 1; isDue(); beats++) {
      timer.due = beats < MADE_UP_FOR ? timer.due + timer.delay : now + timer.delay
      timer.callback()
    }
  }
}
