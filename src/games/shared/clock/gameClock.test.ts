/*
 * Drives the clock with faked timers and checks what a game relies on: time that stands still
 * while held, an even pace, callbacks that may change the clock, one timer to a name, and silence
 * after the end.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { GameClock } from './gameClock'

let clock: GameClock
beforeEach(() => {
  vi.useFakeTimers()
  // Made after the timers are faked, because a clock reads the device's time as soon as it is
  // built.
  clock = new GameClock()
})
afterEach(() => {
  clock.dispose()
  vi.useRealTimers()
})

it('stands still while it is held, and makes up for nothing afterwards', () => {
  const once = vi.fn()
  const seconds = vi.fn()
  clock.add(once, 1500)
  clock.add(seconds, 1000, true)
  vi.advanceTimersByTime(1200)
  clock.hold(true)
  const then = clock.now()
  vi.advanceTimersByTime(60_000)
  expect(clock.now()).toBe(then)
  expect([once.mock.calls.length, seconds.mock.calls.length]).toEqual([0, 1])

  clock.hold(false)
  // Game time stood at 1200, so this makes 1480, just short of 1500. The next 50 ms pass it, and
  // 500 more pass the second beat at 2000.
  vi.advanceTimersByTime(280)
  expect(once).not.toHaveBeenCalled()
  vi.advanceTimersByTime(50)
  expect([once.mock.calls.length, seconds.mock.calls.length]).toEqual([1, 1])
  vi.advanceTimersByTime(500)
  expect(seconds).toHaveBeenCalledTimes(2)
})

it('keeps its pace, whatever the frames of the device', () => {
  const frames = vi.fn()
  const slow = vi.fn()
  clock.add(frames, 1000 / 60, true)
  clock.add(slow, 1000 / 30, true)
  vi.advanceTimersByTime(10_000)
  // Ten seconds at 60 a second make 600 beats, and 300 at half the pace; a few are left to
  // rounding.
  expect(frames.mock.calls.length).toBeGreaterThan(590)
  expect(frames.mock.calls.length).toBeLessThan(610)
  expect(slow.mock.calls.length).toBeGreaterThan(295)
  expect(slow.mock.calls.length).toBeLessThan(305)
})

it('lets a callback clear timers, add new ones, and hold the clock', () => {
  const never = vi.fn()
  const added = vi.fn()
  const own = clock.add(() => clock.clear(own), 100, true)
  // `never` is due at the same moment but later in line, so it must be looked up again before it
  // rings. `added` survives because it comes after the clearing.
  clock.add(() => {
    clock.clearAll()
    clock.add(added, 50)
  }, 300)
  clock.add(never, 300)
  vi.advanceTimersByTime(1000)
  expect(never).not.toHaveBeenCalled()
  expect(added).toHaveBeenCalledOnce()

  clock.add(() => clock.hold(true), 100)
  clock.add(never, 100)
  vi.advanceTimersByTime(1000)
  expect(never).not.toHaveBeenCalled()
  // The timer held back in the same round wasn't lost: it rings once time goes on.
  clock.hold(false)
  vi.advanceTimersByTime(50)
  expect(never).toHaveBeenCalledOnce()
})

it('keeps one timer of each name, the latest', () => {
  const [first, second, other] = [vi.fn(), vi.fn(), vi.fn()]
  clock.replace('flash', first, 100)
  clock.replace('shake', other, 100)
  clock.replace('flash', second, 200)
  vi.advanceTimersByTime(150)
  expect([first, second, other].map(timer => timer.mock.calls.length)).toEqual([0, 0, 1])
  clock.clear('flash')
  vi.advanceTimersByTime(1000)
  expect(second).not.toHaveBeenCalled()
})

it('runs nothing after its end', () => {
  const never = vi.fn()
  clock.add(never, 10)
  clock.dispose()
  clock.hold(false)
  // 0 is never a real id, so callers can keep it for "no timer".
  expect(clock.add(never, 10)).toBe(0)
  vi.advanceTimersByTime(1000)
  expect(never).not.toHaveBeenCalled()
})
