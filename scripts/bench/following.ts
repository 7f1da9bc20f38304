import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { busyShare, longestBlock, openPhone, swipeDown } from './phone.ts'

const LONG_TEXT = 'pkgSyncRead/pages/reading/index?id=500112'
const CROWDED_RANKING = 'pkgActivity/pages/dailyReadScoreShare/index?grade_id=2'

/** While a long text follows its model reading: the longest block of the main thread, and for which part of the time it is busy. */
export async function measureFollowing(browser: Browser, server: TestServer, seconds: number) {
  const phone = await openPhone(browser, server, false)
  const { page } = phone
  await page.goto(`${server.url}/#/${LONG_TEXT}`)
  await page.getByRole('button', { name: '播放' }).tap()
  await page.getByRole('button', { name: '暂停' }).waitFor()
  const longest = await longestBlock(phone, () => page.waitForTimeout(seconds * 1000))
  const busy = await busyShare(phone, () => page.waitForTimeout(seconds * 300))
  // Nothing follows a reading that has ended.
  await page.getByRole('button', { name: '暂停' }).waitFor({ timeout: 100 })
  await phone.context.close()
  return { longest, busy }
}

/** The longest block while a finger goes down a ranking of fifty. */
export async function measureScrolling(browser: Browser, server: TestServer): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page } = phone
  await page.goto(`${server.url}/#/${CROWDED_RANKING}`)
  await page.getByText('排行榜规则').waitFor()
  const longest = await longestBlock(phone, () => swipeDown(phone))
  await phone.context.close()
  return longest
}
