// @vitest-environment node
import { expect, test } from 'vitest'
import { claim, complete, emptyAccount, give, pending, spend, unclaimed, usable } from './ledger.ts'
import { type PointsTask, tasks } from './tasks.ts'

/**
 * Local time, as the ledger compares days by the local calendar. Months count from 0.
 */
const monday = new Date(2025, 2, 3, 9).getTime()
const tuesday = new Date(2025, 2, 4, 9).getTime()
/**
 * The reward goes into the slug, so tasks with different rewards count as different tasks and can
 * be done on the same day.
 */
const task = (reward: number, freq: PointsTask['freq'] = 'daily'): PointsTask => ({ ...tasks[0]!, slug: `task-${reward}`, reward, freq })

test('a daily task counts once a day, a single one once', () => {
  const account = emptyAccount()
  const times = (wanted: PointsTask) => [monday, monday, tuesday].map(at => !!complete(account, wanted, at))
  expect(times(task(50))).toEqual([true, false, true])
  expect(times(task(60, 'once'))).toEqual([true, false, false])
})

test('what the daily limit does not allow waits among the pending points', () => {
  const account = emptyAccount()
  const [first, second, third] = [900, 300, 200].map(reward => complete(account, task(reward), monday)!.id)
  // A gift doesn't use up the daily limit of 1000, so the claims below still have all of it.
  give(account, 5000, monday, '抽奖奖品')
  expect(claim(account, first, monday)).toEqual({ gained: 900, capped: false })
  expect(claim(account, first, monday)).toBeNull()
  expect(claim(account, 99, monday)).toBeNull()
  // 900 of the 1000 are used, so 100 of the 300 are credited and 200 wait.
  expect(claim(account, second, monday)).toEqual({ gained: 100, capped: false })
  expect([usable(account, monday), pending(account)]).toEqual([6000, 200])

  // Nothing is left of the day, so the whole 200 join the 200 that wait already.
  expect(claim(account, third, monday)).toEqual({ gained: 0, capped: true })
  expect(unclaimed(account, 'task-200')).toHaveLength(1)
  expect([usable(account, monday), pending(account)]).toEqual([6000, 400])

  expect(claim(account, undefined, tuesday)).toEqual({ gained: 400, capped: false })
  expect([usable(account, tuesday), pending(account)]).toEqual([6400, 0])
  // Asking for all pending points when there are none isn't an error, unlike an unknown record,
  // which gives null.
  expect(claim(account, undefined, tuesday)).toEqual({ gained: 0, capped: false })
})

test('points expire after a year, and what was spent was taken from the oldest', () => {
  const account = emptyAccount()
  const after = (days: number) => monday + days * 24 * 60 * 60 * 1000
  give(account, 500, monday)
  give(account, 300, after(100))
  expect(spend(account, 200, '书签', after(200))).toBe(true)
  // The 200 came off the first 500, so 300 + 300 are left until day 365 takes the older part and
  // day 465 the newer.
  expect([364, 365, 464, 465].map(days => usable(account, after(days)))).toEqual([600, 300, 300, 0])
  expect(spend(account, 301, '铅笔', after(400))).toBe(false)
  expect(spend(account, 100, '橡皮', after(400))).toBe(true)
  give(account, 50, after(450))
  // 200 are left of the second gift, and 50 are new. The 200 go on day 465, the 50 on day 815.
  expect([450, 465, 814, 815].map(days => usable(account, after(days)))).toEqual([250, 50, 50, 0])
})
