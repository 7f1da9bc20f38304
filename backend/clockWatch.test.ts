// @vitest-environment node
import { expect, test } from 'vitest'
import type { Account } from './accounts.ts'
import { createClockWatch } from './clockWatch.ts'

const HOUR = 60 * 60

/** How often the console is told, if the devices of so many pupils are ahead of the server by these seconds. */
function told(...ahead: number[]): number {
  const lines: string[] = []
  const compare = createClockWatch(line => lines.push(line))
  for (const _ of [1, 2, 3]) ahead.forEach((seconds, userid) => compare({ userid } as Account, Date.now() / 1000 + seconds))
  return lines.length
}

test('a server whose clock is wrong hears of it once, and never because of some devices', () => {
  expect(told(8 * HOUR, 8 * HOUR, 8 * HOUR + 20, 8 * HOUR, 0, 5 * HOUR)).toBe(1)
  expect(told(-8 * HOUR, -8 * HOUR, -8 * HOUR, -8 * HOUR, -8 * HOUR)).toBe(1)
  expect(told(0, 2, -30, 0, 9 * HOUR, 9 * HOUR)).toBe(0)
  expect(told(HOUR, 2 * HOUR, 3 * HOUR, 4 * HOUR, 5 * HOUR)).toBe(0)
  expect(told(8 * HOUR, 8 * HOUR)).toBe(0)
})
