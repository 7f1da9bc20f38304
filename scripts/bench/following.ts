import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { openPhone, slowDown } from './phone.ts'

const LONG_TEXT = 'pkgSyncRead/pages/reading/index?id=500112'
const CROWDED_RANKING = 'pkgActivity/pages/dailyReadScoreShare/index?grade_id=2'
const SWIPES = 12

// Notes every task of the main thread over 50 ms.
const WATCH = 'window.tasks = []; new PerformanceObserver(list => tasks.push(...list.getEntries().map(({ duration }) => duration))).observe({ type: \'longtask\' })'

/** The longest block of the main thread while a long text follows its model reading. */
export async function measureFollowing(browser: Browser, server: TestServer, seconds: number): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page } = phone
  await page.goto(`${server.url}/#/${LONG_TEXT}`)
  await page.getByRole('button', { name: '播放' }).tap()
  await page.getByRole('button', { name: '暂停' }).waitFor()
  await page.waitForTimeout(2000)
  await slowDown(phone)
  await page.evaluate(WATCH)
  await page.waitForTimeout(seconds * 1000)
  const longest = await page.evaluate<number>('Math.max(0, ...tasks)')
  await phone.context.close()
  return longest
}

/** The longest block while a finger goes down a ranking of fifty. */
export async function measureScrolling(browser: Browser, server: TestServer): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page, session } = phone
  await page.goto(`${server.url}/#/${CROWDED_RANKING}`)
  await page.getByText('排行榜规则').waitFor()
  await page.waitForTimeout(3000)
  await slowDown(phone)
  await page.evaluate(WATCH)
  for (let n = 0; n < SWIPES; n++) await session.send('Input.synthesizeScrollGesture', { x: 190, y: 500, yDistance: -600, speed: 2400, gestureSourceType: 'touch' })
  const longest = await page.evaluate<number>('Math.max(0, ...tasks)')
  await phone.context.close()
  return longest
}
