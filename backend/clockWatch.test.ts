// @vitest-environment node
import { expect, test, vi } from 'vitest'
import type { Account } from './accounts.ts'
import { createClockWatch } from './clockWatch.ts'

const HOUR = 60 * 60

/** How often the console is told, if the devices of so many pupils are ahead of the server by these seconds. */
function told(...ahead: number[]): number {
  const lines: string[] = []
  const compare = createClockWatch(line => lines.push(line))
  // Each device calls three times. Later rounds replace a pupil's entry instead of adding one, and
  // after its first line the watch is silent for a day, so a wrong clock gives 1 and not 3.
  for (const _ of [1, 2, 3]) ahead.forEach((seconds, userid) => compare({ userid } as Account, Date.now() / 1000 + seconds))
  return lines.length
}

test('a server whose clock is wrong hears of it once, and never because of some devices', () => {
  expect(told(8 * HOUR, 8 * HOUR, 8 * HOUR + 20, 8 * HOUR, 0, 5 * HOUR)).toBe(1)
  expect(told(-8 * HOUR, -8 * HOUR, -8 * HOUR, -8 * HOUR, -8 * HOUR)).toBe(1)
  expect(told(0, 2, -30, 0, 9 * HOUR, 9 * HOUR)).toBe(0)
  // The middle is 3 hours, but no other device is within five minutes of it, and 1 of 5 is no
  // majority.
  expect(told(HOUR, 2 * HOUR, 3 * HOUR, 4 * HOUR, 5 * HOUR)).toBe(0)
  expect(told(8 * HOUR, 8 * HOUR)).toBe(0)
})

test('a clock that was put right isn\'t called wrong by what was known before', () => {
  const lines: string[] = []
  const compare = createClockWatch(line => lines.push(line))
  vi.useFakeTimers({ toFake: ['Date'] })
  const time = Date.now() / 1000
  const call = (userid: number) => compare({ userid } as Account, time)
  try {
    vi.setSystemTime(1000 * (time - 60 * HOUR))
    for (let userid = 0; userid < 20; userid++) call(userid)
    vi.setSystemTime(1000 * time)
    // 60 hours outlast the day of silence, so this call is compared again. Had the old differences
    // stayed, four of five would still say 60 hours and cause a second line.
    call(0)
    expect(lines).toHaveLength(1)
  }
  finally {
    vi.useRealTimers()
  }
})
