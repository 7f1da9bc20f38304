import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { longestBlock, openPhone, swipeDown } from './phone.ts'

const LONG_TEXT = 'pkgSyncRead/pages/reading/index?id=500112'
const CROWDED_RANKING = 'pkgActivity/pages/dailyReadScoreShare/index?grade_id=2'

/** The longest block of the main thread while a long text follows its model reading. */
export async function measureFollowing(browser: Browser, server: TestServer, seconds: number): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page } = phone
  await page.goto(`${server.url}/#/${LONG_TEXT}`)
  await page.getByRole('button', { name: '播放' }).tap()
  await page.getByRole('button', { name: '暂停' }).waitFor()
  const longest = await longestBlock(phone, () => page.waitForTimeout(seconds * 1000))
  await phone.context.close()
  return longest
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
